// Where the mock-ups and their pictures lie. It loads no drawing, so it answers at once.
import { createHash } from 'node:crypto';
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';

export const FOLDER = new URL('../screens/', import.meta.url);
const ART = fileURLToPath(new URL('../', import.meta.url)), PICTURES = fileURLToPath(new URL('../../../build/mockups/', import.meta.url));

// [name, file] of the screen of that name, or else of all whose names hold the word
export function find(word = '') {
  const namesIn = file => [...fs.readFileSync(new URL(file, FOLDER), 'utf8').matchAll(/^screen\('(\w+)'/gm)].map(([, name]) => [name, file]);
  const all = fs.readdirSync(FOLDER).flatMap(namesIn), exact = all.filter(([name]) => name === word);
  return exact.length ? exact : all.filter(([name]) => name.includes(word));
}

export const pictureOf = ([name], width) => `${PICTURES}${name}${width === 1920 ? '' : '_' + width}.png`;

function sourcesIn(folder) {
  const entries = fs.readdirSync(folder, { withFileTypes: true }).filter(entry => entry.name !== 'node_modules');
  const paths = entries.flatMap(entry => entry.isDirectory() ? sourcesIn(`${folder}${entry.name}/`) : folder + entry.name);
  return paths.filter(path => /\.(mjs|json)$/.test(path)).sort();
}
export const hashOfSources = () => sourcesIn(ART).reduce((hash, path) => hash.update(fs.readFileSync(path)), createHash('sha256')).digest('hex');

// A stamp beside a picture says what it was made from: all its `sources`, or its one `drawing`.
export const stamp = (picture, kind, hash) => fs.writeFileSync(`${picture}.${kind}`, hash);
export const isStamped = (picture, kind, hash) =>
  fs.existsSync(picture) && fs.existsSync(`${picture}.${kind}`) && fs.readFileSync(`${picture}.${kind}`, 'utf8') === hash;
