// A tree as rectangles of a canvas that is 1080 high, each anchored to the edges that it hangs on.
import { T } from '../kit/palette.mjs';
import { drawn } from '../tools/parts.mjs';
import { named } from './colours.mjs';
import { aspectPlacement, at, colour, lettering, placement, WIDTHS } from './fields.mjs';
import { rounded, unless } from './print.mjs';

const SCREEN = { size: [1920, 1080], narrow: { size: [1440, 1080] }, wide: { size: [2400, 1080] } };
const EDGE = 160; // what stands nearer than this to the upper or lower edge of the screen hangs on it
const HUG = 30; // a sheet whose sides are all this near to its parent's stretches with it
const NAMED_ANCHORS = { TopLeft: [0, 1, 0, 1], Top: [.5, 1, .5, 1], TopRight: [1, 1, 1, 1], Left: [0, .5, 0, .5], Right: [1, .5, 1, .5],
  BottomLeft: [0, 0, 0, 0], Bottom: [.5, 0, .5, 0], BottomRight: [1, 0, 1, 0], StretchTop: [0, 1, 1, 1], StretchWidth: [0, .5, 1, .5],
  StretchBottom: [0, 0, 1, 0], StretchLeft: [0, 0, 0, 1], StretchHeight: [.5, 0, .5, 1], StretchRight: [1, 0, 1, 1], Stretch: [0, 0, 1, 1] };

export function asInterface(tree) {
  if (!(tree.children && tree.size)) return { ...object(withRectangles(tree), {}), position: undefined };
  return { name: tree.name, RectTransform: { anchor: 'Stretch' }, children: tree.children.map(child => object(withRectangles(child), SCREEN)) };
}

function object(node, parent) {
  const anchors = [anchorsAcross(node, parent), anchorsUpright(node, parent)], { position, rectangle } = anchored(node, parent, anchors);
  const explained = width => ({ shift: anchors.map(([min, max], axis) => ((min + max) / 2 - .5) * gained(parent, width, axis)),
    grow: anchors.map(([min, max], axis) => (max - min) * gained(parent, width, axis)) });
  const pair = Array.isArray(node.tint) ? node.tint : undefined;
  return { name: node.name, template: node.kit?.template, ...placement(position, node.rotation, at(node).scale, 1),
    RectTransform: unless(rectangle, {}), ...node.kit && kitButton(node.kit),
    Image: node.sprite && { sprite: node.sprite, color: colour(pair ? undefined : node.tint, node.alpha), corner: node.corner },
    Gradient: pair && { top: named(pair[0]), bottom: named(pair[1]) }, Text: node.text && lettering(node),
    RectMask: node.clip && { lowerCorners: unless(node.clip[2], 0) }, AspectPlacement: aspectPlacement(node, { explained }),
    children: node.children?.map(child => object(child, node)) };
}

const kitButton = ({ type, icon, iconShare, label, fontSize, isDisabled }) => ({
  PaperButton: { type, icon: icon && `ui/icon_${icon}`, iconShare: icon && unless(rounded(iconShare, 2), .56), label },
  Button: isDisabled ? { interactable: false } : undefined,
  at: label && fontSize !== T.text.button ? { 'Top/Label': { Text: { fontSize } } } : undefined,
});

// --- Groups are mere points, except masks, buttons and those that stretch: these get a rectangle, with the group in its middle.

function withRectangles(node) {
  if (!node.children) return node;
  if (node.kit) return changed({ ...node, children: undefined }, width => ({ size: (node[width]?.kit ?? node.kit).size }));
  const children = node.children.map(withRectangles), boxAt = groupBox(node, children);
  if (!boxAt) return { ...node, children };
  const middle = width => [0, 1].map(axis => (boxAt(width)[axis] + boxAt(width)[axis + 2]) / 2);
  const moved = child => changed(child, width => ({ position: at(child, width).position.map((v, axis) => v - middle(width)[axis]) }));
  return changed({ ...node, children: children.map(moved) }, width => {
    const { position, scale } = at(node, width), [left, bottom, right, top] = boxAt(width), turn = (node.rotation ?? 0) * Math.PI / 180;
    const [x, y] = middle(width).map((v, axis) => v * scale[axis]), [cos, sin] = [Math.cos(turn), Math.sin(turn)];
    return { position: [position[0] + x * cos - y * sin, position[1] + x * sin + y * cos], size: [right - left, top - bottom] };
  });
}

// the node with what change(width) answers, at each width at which it is there
function changed(node, change) {
  const others = WIDTHS.filter(width => node[width] !== null && !node.only).map(width => [width, { ...node[width], ...change(width) }]);
  return { ...node, ...change(node.only), ...Object.fromEntries(others) };
}

// width => [left, bottom, right, top] in the group's own space; or nothing
function groupBox(node, children) {
  if (node.clip) {
    return width => {
      const [across, down] = node[width]?.clip ?? node.clip;
      return [0, -down, across, 0];
    };
  }
  const sheets = children.filter(child => !child.sprite?.includes('shadow'));
  const stretching = sheets.filter(child => child.size && WIDTHS.some(width => gained(child, width)));
  const base = stretching.length || !/(Button|Knob)( \d+)?$/.test(node.name)
    ? stretching
    : sheets.slice(0, 1).filter(sheet => sheet.size || sheet.sprite);
  if (!base.length) return undefined;
  return width => {
    const boxes = base.map(child => sheetBox(child, width));
    return [Math.min, Math.min, Math.max, Math.max].map((outermost, side) => outermost(...boxes.map(box => box[side])));
  };
}

// without the air for its shadow
function sheetBox(node, width) {
  const { position: [x, y], scale, size } = at(node, width), { box, air: [left, top, right, bottom] = [0, 0, 0, 0] } = drawn[node.sprite] ?? {};
  const [halfWidth, halfHeight] = (size ?? box.slice(2)).map((side, axis) => side * Math.abs(scale[axis]) / 2);
  return [x - halfWidth + left, y - halfHeight + bottom, x + halfWidth - right, y + halfHeight - top];
}

// --- Anchors: [min, max] on one axis

const gained = (node, width, axis = 0) => (node.size ? at(node, width).size[axis] - node.size[axis] : 0);
const canStretch = node => node.size && !node.rotation && !node.scale;

function hugs(node, parent) {
  if (!canStretch(node) || !parent.size) return false;
  return [0, 1].every(axis => Math.abs(at(node).position[axis]) + Math.abs(node.size[axis] - parent.size[axis]) / 2 <= HUG);
}

// An edge is anchored at the share of its parent's growth by which it moves.
function anchorsAcross(node, parent) {
  const width = ['wide', 'narrow'].find(width => gained(parent, width) && node[width] !== null);
  if (!width || node.only) return hugs(node, parent) ? [0, 1] : [.5, .5];
  const shift = at(node, width).position[0] - at(node).position[0], growth = canStretch(node) ? gained(node, width) : 0;
  const anchors = [-1, 1].map(side => rounded(.5 + (shift + side * growth / 2) / gained(parent, width), 2));
  return anchors[0] >= 0 && anchors[0] <= anchors[1] && anchors[1] <= 1 ? anchors : [.5, .5];
}

// Every screen is as high as the next, so these only tell whoever edits the file what was meant.
function anchorsUpright(node, parent) {
  if (hugs(node, parent)) return [0, 1];
  const y = at(node).position[1];
  if (parent !== SCREEN || Math.abs(y) < SCREEN.size[1] / 2 - EDGE) return [.5, .5];
  return y > 0 ? [1, 1] : [0, 0];
}

function anchored(node, parent, anchors) {
  const position = [...at(node).position], size = node.size && [...node.size], margins = [[0, 0], [0, 0]];
  anchors.forEach(([min, max], axis) => {
    const [low, high] = [min, max].map(share => (share - .5) * (parent.size?.[axis] ?? 0));
    if (min === max) return position[axis] -= low;
    margins[axis] = [position[axis] - size[axis] / 2 - low, high - position[axis] - size[axis] / 2];
    position[axis] = size[axis] = 0;
  });
  const [[left, right], [bottom, top]] = rounded(margins, 1), corners = [0, 1].flatMap(end => anchors.map(pair => pair[end]));
  const name = Object.keys(NAMED_ANCHORS).find(name => NAMED_ANCHORS[name].join() === corners.join());
  return { position,
    rectangle: { anchor: name ?? unless(corners, [.5, .5, .5, .5]), size: size && unless(rounded(size, 1), [0, 0]),
      margins: unless([right, top, bottom].every(margin => margin === left) ? left : [left, right, top, bottom], 0) } };
}
