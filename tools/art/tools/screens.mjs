// Loads a mock-up of screens/, and draws it unless it is as it was: a worker's share of mockups.mjs.
import { createHash } from 'node:crypto';
import fs from 'node:fs';
import { dirname } from 'node:path';
import { objects, screens } from '../kit/compose.mjs';
import './parts.mjs';
import { png, svg } from './picture.mjs';
import { FOLDER, isStamped, pictureOf, stamp } from './screen_files.mjs';

export { find } from './screen_files.mjs';

export async function load([name, file]) {
  await import(new URL(file, FOLDER));
  return screens[name];
}

export async function work(screen, { width, sources }) {
  const picture = pictureOf(screen, width), draft = `${picture}.${process.pid}`; // another test may want it at the same time
  const drawing = objects((await load(screen))(width)), hash = createHash('sha256').update(svg(drawing, width)).digest('hex');
  if (!isStamped(picture, 'drawing', hash)) {
    fs.mkdirSync(dirname(picture), { recursive: true });
    fs.writeFileSync(draft, png(drawing, width));
    fs.renameSync(draft, picture);
    stamp(picture, 'drawing', hash);
  }
  stamp(picture, 'sources', sources);
}
