// Draws composed objects as one SVG and writes it as a PNG: the mock-ups in build/mockups/.
import { Resvg } from '@resvg/resvg-js';
import { part } from '../kit/compose.mjs';
import { multiply, passOn, rr } from '../kit/paper.mjs';
import { FONTS } from './fonts.mjs';

const round = v => +v.toFixed(3);

export function svg(objects, width, height = 1080) {
  let defs = '', ids = 0;
  const drawn = {}; // each part once for each tint
  const drawing = (sprite, tint) =>
    drawn[sprite + tint] ??= (() => {
      const id = 'd' + ids++, { drawing } = part(sprite);
      const own = drawing.replace(/id="/g, `id="${id}-`).replace(/url\(#/g, `url(#${id}-`);
      defs += `<g id="${id}">${tint ? own.replace(/#[0-9a-f]{6}\b/g, colour => multiply(colour, tint)) : own}</g>`;
      return `<use href="#${id}"/>`;
    })();
  const view = (inner, from, to) =>
    // shows the rectangle `from` of a drawing in the rectangle `to`
    `<svg x="${to[0]}" y="${to[1]}" width="${to[2]}" height="${to[3]}" viewBox="${from.join(' ')}" preserveAspectRatio="none">${inner}</svg>`;

  function paper({ stretched: [w, h], corner }, tint) {
    let fill = tint;
    if (Array.isArray(tint)) {
      fill = `url(#d${ids})`;
      defs += `<linearGradient id="d${ids++}" x2="0" y2="1"><stop offset="0" stop-color="${tint[0]}"/><stop offset="1" stop-color="${
        tint[1]
      }"/></linearGradient>`;
    }
    return `<path d="${rr(-w / 2, -h / 2, w, h, Math.min(corner, w / 2, h / 2))}" fill="${fill}"/>`;
  }
  // corners keep their size, edges and middle stretch
  function sliced({ sprite, stretched: [w, h] }, tint) {
    const { box: [bx, by, bw, bh], border: [left, top, right, bottom] } = part(sprite), inner = drawing(sprite, tint);
    const cut = (from, size, a, z, length) => {
      if (!(a + z)) return [[from, size, -length / 2, length]];
      const pieces = [[from, a, -length / 2, a], [from + size - z, z, length / 2 - z, z]], middle = size - a - z;
      for (let at = a - length / 2; at < length / 2 - z; at += 8 * middle) { // the renderer dislikes wider stretching
        pieces.push([from + a, middle, at, Math.min(8 * middle, length / 2 - z - at)]);
      }
      return pieces;
    };
    let s = '';
    for (const [sx, sw, dx, dw] of cut(bx, bw, left, right, w)) {
      for (const [sy, sh, dy, dh] of cut(by, bh, top, bottom, h)) {
        if (dw > 0 && dh > 0) s += view(inner, [sx, sy, sw, sh], [dx, dy, dw, dh]);
      }
    }
    return s;
  }
  function draw(o, tint, alpha) {
    const all = passOn(tint, o.tint), a = alpha * o.a;
    let s;
    if (o.text !== undefined) {
      s = `<text font-family="Nunito" font-weight="${o.weight}" font-size="${o.size}" fill="${
        all ? multiply(o.colour, all) : o.colour
      }" text-anchor="${o.align}">${o.text.replace(/&/g, '&amp;').replace(/</g, '&lt;')}</text>`;
    } else if (o.children) s = o.children.map(child => draw(child, all, a)).join('');
    else if (o.corner !== undefined) s = paper(o, all);
    else if (o.stretched) s = sliced(o, all);
    else s = part(o.sprite).tile ? view(drawing(o.sprite, all), part(o.sprite).box, part(o.sprite).box) : drawing(o.sprite, all);
    if (o.cut) {
      const [w, h, r] = o.cut, id = 'd' + ids++;
      defs += `<clipPath id="${id}"><path d="M0 0H${w}V${h - r}A${r} ${r} 0 0 1 ${w - r} ${h}H${r}A${r} ${r} 0 0 1 0 ${h - r}Z"/></clipPath>`;
      s = `<g clip-path="url(#${id})">${s}</g>`;
    }
    return `<g transform="translate(${round(o.x)} ${round(o.y)}) rotate(${round(o.rot)}) scale(${o.sx} ${o.sy})"${
      a < 1 && !o.children ? ` opacity="${a}"` : ''
    }>${s}</g>`;
  }
  const inner = objects.map(o => draw(o, undefined, 1)).join('');
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}"><defs>${defs}</defs>${inner}</svg>`;
}

export const png = (objects, width) =>
  new Resvg(svg(objects, width), { font: { loadSystemFonts: false, defaultFontFamily: 'Nunito', fontFiles: Object.values(FONTS) } }).render().asPng();
