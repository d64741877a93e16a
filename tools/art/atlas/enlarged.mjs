// Which parts a screen shows larger than they are drawn: those get a picture of double size.
import { objects } from '../kit/compose.mjs';
import { find, load } from '../tools/screens.mjs';

const NOTICED_FROM = 1.15;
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
  return enlarged;
}
