// Finds the mock-ups in screens/ by name, and draws one, unless it is as it was: a worker's share of mockups.mjs.
import { createHash } from 'node:crypto';
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import { objects, screens } from '../kit/compose.mjs';
import './parts.mjs';
import { png, svg } from './picture.mjs';

const FOLDER = new URL('../screens/', import.meta.url), PICTURES = fileURLToPath(new URL('../../../build/mockups/', import.meta.url));

// [name, file] of the screen of that name, or else of all whose names hold the word
export function find(word = '') {
  const namesIn = file => [...fs.readFileSync(new URL(file, FOLDER), 'utf8').matchAll(/^screen\('(\w+)'/gm)].map(([, name]) => [name, file]);
  const all = fs.readdirSync(FOLDER).flatMap(namesIn), exact = all.filter(([name]) => name === word);
  return exact.length ? exact : all.filter(([name]) => name.includes(word));
}
export async function load([name, file]) {
  await import(new URL(file, FOLDER));
  return screens[name];
}

export async function work(screen, { width }) {
  const picture = `${PICTURES}${screen[0]}${width === 1920 ? '' : '_' + width}.png`;
  fs.mkdirSync(PICTURES, { recursive: true });
  const drawing = objects((await load(screen))(width)), hash = createHash('sha256').update(svg(drawing, width)).digest('hex');
  const stamp = picture.replace(/png$/, 'hash'), draft = `${picture}.${process.pid}`; // another test may want it at the same time
  if (fs.existsSync(picture) && fs.existsSync(stamp) && fs.readFileSync(stamp, 'utf8') === hash) return picture;
  fs.writeFileSync(draft, png(drawing, width));
  fs.renameSync(draft, picture);
  fs.writeFileSync(stamp, hash);
  return picture;
}
