// node atlas/make.mjs FOLDER: makes FOLDER/pictures and FOLDER/fonts. FOLDER/cache/pictures keeps each part's pixels and what was made from what.
// Everything is judged by its bytes, never by times or paths, so a made folder may be copied to another checkout.
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import { FONT_LICENCE, FONTS } from '../tools/fonts.mjs';
import { share } from '../tools/share.mjs';
import { filesIn, hash, keepOnly, write } from './files.mjs';
import { layOut } from './layout.mjs';
import { readContent, setsOf } from './sets.mjs';

const ART = fileURLToPath(new URL('../', import.meta.url)), CONTENT = ['../../content', '../../tests/playground'].map(folder => ART + folder);
const MADE = process.argv[2], PICTURES = `${MADE}/pictures/`, CACHE = `${MADE}/cache/pictures/`, STATE = 'state.json', INDEX = 'index.json';
const hashOfFiles = files => hash(...files.flatMap(file => [file, fs.readFileSync(ART + file)]));

function lastState() {
  try {
    return JSON.parse(fs.readFileSync(CACHE + STATE));
  } catch {
    return { sprites: {} };
  }
}

function copyFonts() {
  const files = [...Object.entries(FONTS).map(([weight, from]) => [`nunito_${weight}.ttf`, from]), ['nunito_licence.txt', FONT_LICENCE]];
  for (const [name, from] of files) {
    const to = `${MADE}/fonts/${name}`, bytes = fs.readFileSync(from);
    if (!fs.existsSync(to) || !bytes.equals(fs.readFileSync(to))) write(to, bytes);
  }
}

const isCached = sprite => sprite.levels.every(level => fs.existsSync(CACHE + level.file));

// name: { from, size, pivot, border, pixelsPerUnit, levels: [{ scale, width, height, file }] }
async function drawSprites(known) {
  const { drawn, pixelsPerUnit } = await import('../tools/parts.mjs'), { enlargedParts } = await import('./enlarged.mjs');
  const enlarged = await enlargedParts(), painter = hashOfFiles(['atlas/sprite.mjs', 'package-lock.json']), sprites = {}, jobs = [];
  for (const name of Object.keys(drawn).sort()) {
    const job = { ...drawn[name], name, double: enlarged.has(name), pixelsPerUnit: pixelsPerUnit(name) }, from = hash(painter, job);
    sprites[name] = known[name];
    if (known[name]?.from !== from || !isCached(known[name])) jobs.push({ ...job, from });
  }
  if (jobs.length) console.log(`drawing ${jobs.length} of ${Object.keys(drawn).length} parts`);
  jobs.sort((a, b) => b.box[2] * b.box[3] - a.box[2] * a.box[3]); // the slowest first
  (await share(new URL('sprite.mjs', import.meta.url), jobs, { cache: CACHE })).forEach((sprite, i) => sprites[jobs[i].name] = sprite);
  return sprites;
}

// A page's name ends in the hash of what is on it: one that is there is right.
async function paintPages(pages) {
  const painter = hashOfFiles(['atlas/page.mjs']);
  for (const page of pages) page.file = `${page.name}-${hash(painter, page).slice(0, 8)}.png`;
  const jobs = pages.filter(page => !fs.existsSync(PICTURES + page.file)).sort((a, b) => b.size[0] * b.size[1] - a.size[0] * a.size[1]);
  if (jobs.length) console.log(`packing ${jobs.length} of ${pages.length} atlas pages`);
  await share(new URL('page.mjs', import.meta.url), jobs, { cache: CACHE, pictures: PICTURES });
}

function writeIndex(pages, entries) {
  const pageLines = pages.map(({ file, size }) => JSON.stringify({ file, size }));
  const spriteLines = Object.entries(entries).map(([name, entry]) => `"${name}":${JSON.stringify(entry)}`);
  write(PICTURES + INDEX, `{"pages":[\n${pageLines.join(',\n')}\n],"sprites":{\n${spriteLines.join(',\n')}\n}}\n`);
}

copyFonts();
const last = lastState(), code = hashOfFiles(filesIn(ART).filter(file => /\.(mjs|json)$/.test(file)));
const sprites = last.code === code && Object.values(last.sprites).every(isCached) ? last.sprites : await drawSprites(last.sprites);
const sets = setsOf(Object.keys(sprites), CONTENT.map(readContent)), made = hash(sets, filesIn(PICTURES));
if (sprites !== last.sprites || made !== last.made) {
  const { pages, entries } = layOut(sprites, sets);
  await paintPages(pages);
  writeIndex(pages, entries);
  keepOnly(PICTURES, [INDEX, ...pages.map(page => page.file)]);
  keepOnly(CACHE, Object.values(sprites).flatMap(sprite => sprite.levels.map(level => level.file)));
  write(CACHE + STATE, JSON.stringify({ code, made: hash(sets, filesIn(PICTURES)), sprites }));
}
