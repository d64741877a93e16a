// A tree as objects of the world. unit: how many of its pixels are one world unit.
import { named } from './colours.mjs';
import { pixelsPerUnit } from '../tools/parts.mjs';
import { aspectPlacement, at, colour, lettering, placement } from './fields.mjs';
import { rounded, unless } from './print.mjs';

export function asWorld(tree, unit) {
  function object(node, path) {
    const { position, scale } = at(node), ownUnit = node.sprite ? pixelsPerUnit(node.sprite) : unit; // a sprite brings its own unit
    return { name: node.name, ...placement(position.map(v => v / unit), node.rotation, scale.map(v => v * ownUnit / unit), 3),
      SpriteRenderer: 'sprite' in node ? spriteRenderer(node, ownUnit) : undefined,
      WorldText: node.text && { ...lettering(node), pixelsPerUnit: unless(unit, 100) }, ...node.clip && mask(node.clip, unit, path),
      AspectPlacement: aspectPlacement(node, { unit, sizeUnit: ownUnit }),
      children: node.children?.map(child => object(child, [...path, child.name])) };
  }
  return tree.children && tree.size ? { name: tree.name, children: tree.children.map(child => object(child, [child.name])) } : object(tree, []);
}

function spriteRenderer({ sprite, tint, alpha, size, corner, unseen }, unit) {
  const [top, bottom] = [tint].flat();
  return { sprite, color: colour(top, alpha), bottomColor: bottom && named(bottom), size: size && rounded(size.map(v => v / unit), 3), corner,
    pivot: size && sprite !== 'ui/paper' ? [.5, .5] : undefined, // a stretched part is placed by its middle
    on: unseen ? false : undefined };
}

function mask(clip, unit, path) {
  const [width, height, radius] = rounded(clip.map(v => v / unit), 3);
  return { SpriteMask: { size: [width, height], pivot: [0, 1], lowerRadius: unless(radius, 0) }, SortingGroup: { mask: path.join('/') || '.' } };
}
