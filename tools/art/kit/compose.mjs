// Puts sprites together. Every call notes one object and answers with its ticket, a short string, so a picture is written as a sum:
//   group({ name: 'Bird', x: 300, y: 700 }, place('bird/tail') + place('bird/body'))
// Pixels of a screen 1080 high, x to the right, y down, degrees clockwise. What draws or lists the objects asks objects(sum).
import { drawn } from './paper.mjs';

const noted = [];
const ticket = object => `‹${noted.push(object) - 1}›`;
export function objects(sum) {
  const rest = String(sum).replace(/‹\d+›/g, '');
  if (rest) throw new Error(`Only what this file offers can stand in a picture, not "${rest.slice(0, 80)}"`);
  return [...String(sum).matchAll(/\d+/g)].map(number => noted[number]);
}

// Whatever else a caller keeps in `o` (poses, states) is none of an object's business.
const where = ({ name, x = 0, y = 0, rot = 0, s = 1, sx = 1, sy = 1, a = 1, tint }) => ({ name, x, y, rot, sx: s * sx, sy: s * sy, a, tint });

// a part, its pivot at x, y; tint multiplies its colours
export const place = (sprite, o = {}) => ticket({ ...where(o), sprite });
// tint and a hold for everything inside; kit: the template of content/templates/kit/ that shows the same
export const group = (o, inner) => ticket({ ...where(o), kit: o.kit, children: objects(inner) });
// y = the line that the letters stand on
export const text = (words, x, y, size, colour, align = 'middle', weight = 800) =>
  ticket({ ...where({ x, y }), text: String(words), size, colour, align, weight });

// A sliced part, stretched so that its visible shape fills x, y, w, h; the shadow around it comes on top.
export function stretch(sprite, x, y, w, h, o = {}) {
  const [left, top, right, bottom] = part(sprite).air;
  [x, y, w, h] = [x - left, y - top, w + left + right, h + top + bottom].map(Math.round); // whole pixels, or seams show
  return ticket({ ...where(o), x: x + w / 2, y: y + h / 2, sprite, stretched: [w, h] });
}
// Plain paper: a rectangle with round corners. A pair of colours runs from top to bottom.
export const box = (x, y, w, h, tint, { r = 0, ...o } = {}) =>
  ticket({ ...where(o), x: x + w / 2, y: y + h / 2, tint, sprite: 'ui/paper', stretched: [w, h], corner: r });
// Shows `inner` only inside a rectangle, whose lower corners may be round. Its upper left corner is the origin of `inner`.
export const cutout = (x, y, w, h, inner, { r = 0, ...o } = {}) => ticket({ ...where({ ...o, x, y }), cut: [w, h, r], children: objects(inner) });

// What a drawn part says about itself: box [x, y, w, h], air and border [left, top, right, bottom], whether it is a tile
export function part(name) {
  if (!drawn[name]) throw new Error(`No part "${name}": no draw_….mjs draws it`);
  return drawn[name];
}

// every part whose name begins so
export const partNames = start => Object.keys(drawn).filter(name => name.startsWith(start)).sort();

// tiles side by side over the width w, moved to the left by `shift`
export function strip(sprite, y, w, shift = 0, o = {}) {
  const [left, , width] = part(sprite).box, step = o.step ?? width;
  let s = '';
  for (let x = -(((shift % step) + step) % step); x < w; x += step) s += place(sprite, { ...o, x: Math.round(x - left), y });
  return s;
}
// tiles from the middle outwards, so that the middle looks the same on every screen
export function row(sprite, y, half, tint) {
  const w = part(sprite).box[2];
  let s = '';
  for (let x = 0; x < half + w / 2; x += w) s += place(sprite, { x, y, tint }) + (x ? place(sprite, { x: -x, y, tint }) : '');
  return s;
}
// a part as large as fits into w x h; x, y = its middle, or with `stands` the middle of its foot
export function picture(sprite, x, y, w, h, o = {}) {
  const [bx, by, bw, bh] = part(sprite).box, s = Math.min(w / bw, h / bh);
  return place(sprite, { x: x - (bx + bw / 2) * s, y: y - (o.stands ? by + bh - 14 : by + bh / 2) * s, s, ...o });
}

// Screens name themselves here; mockups.mjs draws them, convert.mjs lists them. draw(width) answers with a sum for a height of 1080.
export const screens = {};
export const screen = (name, draw) => {
  screens[name] = draw;
};
