// A worker's share of the picture maker: one atlas page, from the pixels in the cache.
import fs from 'node:fs';
import { deflateSync, gzipSync, inflateSync } from 'node:zlib';
import { write } from './files.mjs';
import { PADDING } from './layout.mjs';

export function work(page, { cache, pictures }) {
  write(pictures + page.file, png(painted(page, level => inflateSync(fs.readFileSync(cache + level.file))), ...page.size));
}

// Around a piece lies what lies around it in its sprite, and where that ends, its edge again: smoothing then draws no seam.
export function painted({ size: [pageWidth, pageHeight], pieces }, pixelsOf) {
  const page = new Uint32Array(pageWidth * pageHeight), inside = (at, length) => Math.max(0, Math.min(length - 1, at));
  for (const { level, left, top, width, height, x, y } of pieces) {
    const pixels = new Uint32Array(new Uint8Array(pixelsOf(level)).buffer);
    for (let row = -PADDING; row < height + PADDING; row++) {
      const from = inside(top + row, level.height) * level.width, to = (y + row) * pageWidth + x;
      for (let column = -PADDING; column < width + PADDING; column++) page[to + column] = pixels[from + inside(left + column, level.width)];
    }
  }
  return Buffer.from(page.buffer);
}

// Written by hand, since PNG libraries take the alpha out of the colours again, which the game would have to undo at every load.
function png(pixels, width, height) {
  const stride = width * 4, rows = Buffer.alloc((stride + 1) * height), header = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 6, 0, 0, 0]); // 8 bits, RGBA
  for (let y = 0; y < height; y++) pixels.copy(rows, y * (stride + 1) + 1, y * stride, (y + 1) * stride); // unfiltered: the quickest to load
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  return Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), chunk('IHDR', header), chunk('IDAT', deflateSync(rows)), chunk('IEND', Buffer.of())]);
}

function chunk(kind, data) {
  const body = Buffer.concat([Buffer.from(kind), data]), length = Buffer.alloc(4);
  length.writeUInt32BE(data.length);
  return Buffer.concat([length, body, checksum(body)]);
}

// A gzip stream ends in the same checksum, lowest byte first, and its length.
const checksum = bytes => gzipSync(bytes, { level: 0 }).subarray(-8, -4).reverse();
