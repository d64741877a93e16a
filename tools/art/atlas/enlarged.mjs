// Which parts a screen shows larger than they are drawn: those get a picture of double size.
import { objects } from '../kit/compose.mjs';
import { drawn } from '../tools/parts.mjs';
import { find, load } from '../tools/screens.mjs';

const NOTICED_FROM = 1.15;
const LARGEST = 250_000; // pixels of its box: larger parts are calm sheets far behind, whose double size would take 4 to 17 MB each
const SHEETS = /^(bird|palette|ui_)|_(parts|worlds)$/; // they show parts to us, at any size, and no player sees them

export async function enlargedParts() {
  const enlarged = new Set();
  function visit(object, outerX, outerY) {
    const x = Math.abs(outerX * object.sx), y = Math.abs(outerY * object.sy);
    if (object.sprite && Math.max(x, y) > NOTICED_FROM) enlarged.add(object.sprite);
    for (const child of object.children ?? []) visit(child, x, y);
  }
  for (const screen of find().filter(([name]) => !SHEETS.test(name))) {
    for (const object of objects((await load(screen))(1920))) visit(object, 1, 1);
  }
  return new Set([...enlarged].filter(name => drawn[name].box[2] * drawn[name].box[3] <= LARGEST));
}
