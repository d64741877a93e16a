// What objects of the world and of the interface have in common.
import { drawn } from '../tools/parts.mjs';
import { named } from './colours.mjs';
import { rounded, unless } from './print.mjs';

export const WIDTHS = ['narrow', 'wide'];
const BETWEEN = { narrow: 1.55, wide: 2 }; // aspects half way to 16:9: there a thing comes or goes

// a node as it stands at 4:3 ('narrow'), at 20:9 ('wide') or at 16:9 (none)
export function at(node, width) {
  const { position = [0, 0], scale = [1, 1], size, text } = { ...node, ...node[width] };
  return { position, scale: scale.map(v => v * (text ? text.size / node.text.size : 1)), size };
}

export function colour(tint = '#ffffff', alpha = 1) {
  if (alpha < 1) return [named(tint), rounded(alpha, 2)];
  return tint === '#ffffff' ? undefined : named(tint);
}

export function placement(position, rotation, scale, digits) {
  const [x, y] = rounded(scale, 4);
  return { position: unless(rounded(position, digits), [0, 0]), rotation, scale: unless(x === y ? x : [x, y], 1) };
}

export function lettering({ text: { text, size, colour: tint, align, weight }, alpha }) {
  const side = align[0].toUpperCase() + align.slice(1);
  return { text, fontSize: unless(size, 36), weight: unless(weight, 800), color: colour(tint, alpha), align: unless(side, 'Center') };
}

// The fields of an AspectPlacement, or nothing. explained(width): the { shift, grow } that anchors bring about there, in pixels.
export function aspectPlacement(node, { unit = 1, sizeUnit = 1, explained = () => ({}) } = {}) {
  const usual = at(node), fields = {};
  const rest = (now, before, known = [0, 0], by) =>
    unless(now.map((v, i) => v - before[i] - known[i]).map(pixels => Math.abs(pixels) <= 1 ? 0 : rounded(pixels / by, by === 1 ? 1 : 3)), [0, 0]);
  for (const width of WIDTHS.filter(width => node[width] !== null && !node.only)) {
    const other = at(node, width), known = explained(width);
    const change = { shift: rest(other.position, usual.position, known.shift, unit),
      scale: unless(rounded(other.scale.map((v, i) => usual.scale[i] ? v / usual.scale[i] : 1), 3), [1, 1]),
      grow: usual.size && rest(other.size, usual.size, known.grow, sizeUnit) };
    if (Object.values(change).some(Boolean)) fields[width] = change;
  }
  if (!runsOn(node)) {
    if (node.narrow === null || node.only === 'wide') fields.minAspect = BETWEEN[node.only ?? 'narrow'];
    if (node.wide === null || node.only === 'narrow') fields.maxAspect = BETWEEN[node.only ?? 'wide'];
  }
  return unless(fields, {});
}

// One more of a row that fills the screen. It may always be there, and must be on the widths between.
const runsOn = ({ sprite, only }) => only !== 'narrow' && (drawn[sprite]?.tile || sprite?.startsWith('ui/awning'));
