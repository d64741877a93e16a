// A worker's share of the picture maker: one part as pixels, at all its sizes. Colours stay multiplied with their alpha throughout.
import { deflateSync } from 'node:zlib';
import { Resvg } from '@resvg/resvg-js';
import { write } from './files.mjs';

const SHADOW_ROOM = 40; // a shadow may reach out of the part's box
const CLEAR_RIM = 4; // one pixel at quarter size, or a turned sprite gets jagged edges

export function work({ from, box, tile, border, drawing, double, pixelsPerUnit }, { cache }) {
  const shown = tile || border ? box : visibleBox(drawing, box), [x, y, width, height] = shown;
  const full = render(drawing, shown, 1), half = shrunk(full);
  const images = [...(double ? [[2, render(drawing, shown, 2)]] : []), [1, full], [.5, half], [.25, shrunk(half)]];
  const levels = images.map(([scale, { pixels, width, height }]) => {
    const file = `${from}@${scale}`;
    write(cache + file, deflateSync(pixels, { level: 1 }));
    return { scale, width, height, file };
  });
  return { from, size: [width, height], pivot: [-x / width, 1 + y / height].map(v => +v.toFixed(5)), border, pixelsPerUnit, levels };
}

function render(drawing, box, scale) {
  const [width, height] = box.slice(2).map(side => Math.ceil(side * scale));
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${box.join(' ')}" width="${width}" height="${height}" preserveAspectRatio="none">`;
  return { pixels: new Resvg(`${svg}${drawing}</svg>`, { font: { loadSystemFonts: false } }).render().pixels, width, height };
}

// the smallest box that holds everything visible, with a clear rim
function visibleBox(drawing, [boxX, boxY, boxWidth, boxHeight]) {
  const room = [boxX - SHADOW_ROOM, boxY - SHADOW_ROOM, Math.ceil(boxWidth) + 2 * SHADOW_ROOM, Math.ceil(boxHeight) + 2 * SHADOW_ROOM];
  const { pixels, width, height } = render(drawing, room, 1);
  let left = width, top = height, right = 0, bottom = 0;
  for (let y = 0, alpha = 3; y < height; y++) {
    for (let x = 0; x < width; x++, alpha += 4) {
      if (pixels[alpha] <= 1) continue;
      left = Math.min(left, x);
      right = Math.max(right, x + 1);
      top = Math.min(top, y);
      bottom = y + 1;
    }
  }
  if (!right) return room;
  return [room[0] + left - CLEAR_RIM, room[1] + top - CLEAR_RIM, right - left + 2 * CLEAR_RIM, bottom - top + 2 * CLEAR_RIM];
}

// Half as large, rounded up, and still the whole picture: each new pixel is the mean of the area that it covers.
const shrunk = image => narrowedAndTurned(narrowedAndTurned(image));

// halves the width and swaps rows with columns, so that a second pass halves the height and swaps them back
function narrowedAndTurned({ pixels, width, height }) {
  const narrow = Math.ceil(width / 2), step = width / narrow, out = new Uint8ClampedArray(narrow * height * 4);
  for (let x = 0; x < narrow; x++) {
    const from = x * step, to = Math.min(width, from + step), first = Math.floor(from), weights = [];
    for (let old = first; old < to; old++) weights.push((Math.min(to, old + 1) - Math.max(from, old)) / step);
    for (let y = 0; y < height; y++) {
      for (let channel = 0; channel < 4; channel++) {
        let sum = 0;
        for (let i = 0; i < weights.length; i++) sum += weights[i] * pixels[(y * width + first + i) * 4 + channel];
        out[(x * height + y) * 4 + channel] = sum;
      }
    }
  }
  return { pixels: out, width: height, height: narrow };
}
