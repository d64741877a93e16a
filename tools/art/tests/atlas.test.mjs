import assert from 'node:assert/strict';
import test from 'node:test';
import { layOut, PAGE } from '../atlas/layout.mjs';
import { painted } from '../atlas/page.mjs';
import { setsOf } from '../atlas/sets.mjs';

test('sprites lie together by scenes, family and world, and a test never takes one from the game', () => {
  const game = {
    scenes: [
      ['hub', ['a/own', 'b/own', 'a/both', 'a/all', 'owl']],
      ['map_pop', ['a/both', 'a/all', 'a/sea_pop']],
      ['map_rock', ['a/both']],
      ['shop', ['a/all']],
    ],
    others: [['owl', ['wink']], ['wink', ['a/lid', 'owl']], ['placed_by_code', ['a/spark']]],
  };
  const tests = { scenes: [['playground', ['owl', 'a/own', 'a/toy']]], others: [] };
  const sets = { hub_a: ['a/own', 'a/lid'], hub_b: ['b/own'], 'hub+map_a': ['a/both'], map_a_pop: ['a/sea_pop'], shared_a: ['a/all'],
    placed_a: ['a/spark'], playground_a: ['a/toy'], spare_a_rock: ['a/hill_rock_1'], spare_a: ['a/rocket'] };
  assert.deepEqual(setsOf(Object.values(sets).flat(), [game, tests]), sets);
});

test('a large part has a page of its own, which is the same in every set', () => {
  const sprite = side => ({ levels: [{ scale: 1, width: side, height: side }] }), sprites = { sky: sprite(900), star: sprite(9), dot: sprite(5) };
  const { pages } = layOut(sprites, { hub: ['star', 'sky', 'dot'] });
  assert.deepEqual(pages.map(page => page.pieces.map(piece => piece.name)), [['sky'], ['star', 'dot']]);
  assert.deepEqual(layOut(sprites, { shared: ['sky'] }).pages, [pages[0]]);
});

test('every pixel of every sprite is on a page, also of one that is cut, and smoothing finds its true neighbours', () => {
  const sizes = [[5000, 30], [2044, 1100], [1500, 1100], ...Array.from({ length: 40 }, (_, i) => [1 + i * 37 % 300, 1 + i * 91 % 200])];
  const sprites = { ...sizes.map(([width, height], id) => ({ levels: [{ scale: 1, width, height, id }] })) };
  const pixel = (id, x, y) => id << 24 | y << 13 | x, inside = (at, length) => Math.max(0, Math.min(length - 1, at));
  const pixelsOf = ({ id, width, height }) => Buffer.from(new Uint32Array(width * height).map((_, i) => pixel(id, i % width, i / width)).buffer);
  const { pages, entries } = layOut(sprites, { all: Object.keys(sprites) });
  const pictures = pages.map(page => new Uint32Array(painted(page, pixelsOf).buffer));
  assert.ok(pages.every(({ size }) => Math.max(...size) <= PAGE));

  sizes.forEach(([width, height], id) => {
    let area = 0;
    for (const { page, rect: [x, y, w, h], covers = [0, 0] } of entries[id].levels[0].pieces) {
      const left = Math.round(covers[0] * width), top = Math.round(covers[1] * height);
      for (let row = -1; row <= h; row++) {
        for (let column = -1; column <= w; column++) {
          const found = pictures[page][(y + row) * pages[page].size[0] + x + column];
          if (found !== pixel(id, inside(left + column, width), inside(top + row, height))) assert.fail(`sprite ${id} at ${column}, ${row}`);
        }
      }
      area += w * h;
    }
    assert.equal(area, width * height);
  });
});
