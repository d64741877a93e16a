// Runs every family's draw_….mjs, so that whoever imports this finds all parts.
import fs from 'node:fs';

export { drawn } from '../kit/paper.mjs';

for (const family of ['bird', 'band', 'puzzle', 'world', 'ui']) {
  const folder = new URL(`../${family}/`, import.meta.url);
  for (const file of fs.readdirSync(folder).sort()) if (file.startsWith('draw_')) await import(new URL(file, folder));
}

export const pixelsPerUnit = name => (name.startsWith('puzzle/') ? 144 : 100);
