// What the picture maker needs of files.
import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';

export const hash = (...things) =>
  things.reduce((sum, thing) => sum.update(Buffer.isBuffer(thing) ? thing : JSON.stringify(thing)), createHash('sha256')).digest('hex').slice(0, 20);

// paths from the folder, sorted; none where there is no such folder
export function filesIn(folder) {
  if (!fs.existsSync(folder)) return [];
  return fs.readdirSync(folder, { withFileTypes: true }).filter(entry => entry.name !== 'node_modules')
    .flatMap(entry => (entry.isDirectory() ? filesIn(path.join(folder, entry.name)).map(file => `${entry.name}/${file}`) : [entry.name])).sort();
}

// whole or not at all, also when the maker is killed
export function write(file, bytes) {
  fs.mkdirSync(path.dirname(file), { recursive: true });
  fs.writeFileSync(file + '.new', bytes);
  fs.renameSync(file + '.new', file);
}

export function keepOnly(folder, files) {
  const kept = new Set(files);
  for (const file of filesIn(folder)) if (!kept.has(file)) fs.rmSync(path.join(folder, file));
}
