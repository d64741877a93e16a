// Where each size of each sprite lies on which page. Nothing here touches a pixel.

export const PAGE = 2048; // the largest texture that every tablet takes
export const PADDING = 2;
const ALONE_FROM = 120_000; // pixels: half a megabyte of memory is worth one more call to the graphics card

// sets: { set: [sprite name] }. Answers with the pages to paint and each sprite's entry in the index.
export function layOut(sprites, sets) {
  const pages = [], entries = {};
  for (const [name, { size, pivot, border, pixelsPerUnit, levels }] of Object.entries(sprites)) {
    entries[name] = { size, pivot, border, pixelsPerUnit, levels: levels.map(({ scale }) => ({ scale, pieces: [] })) };
  }
  function addPage(name, { size, placed }) {
    for (const { name, level, x, y, width, height, covers } of placed) {
      entries[name].levels.find(({ scale }) => scale === level.scale).pieces.push({ page: pages.length, rect: [x, y, width, height], covers });
    }
    pages.push({ name, size, pieces: placed });
  }
  const isLarge = piece => piece.width * piece.height >= ALONE_FROM;
  for (const [set, names] of Object.entries(sets)) {
    for (const scale of [2, 1, .5, .25]) {
      const pieces = names.flatMap(name => sprites[name].levels.filter(level => level.scale === scale).flatMap(level => cut(name, level)));
      for (const piece of pieces.filter(isLarge)) addPage(`${piece.name.replaceAll('/', '_')}@${scale}`, filledPage([piece], PAGE));
      let waiting = pieces.filter(piece => !isLarge(piece)).sort((a, b) => b.height - a.height || b.width - a.width);
      while (waiting.length) {
        const page = tightestPage(waiting);
        addPage(`${set}@${scale}`, page);
        waiting = page.left;
      }
    }
  }
  return { pages, entries };
}

// a level in as few even pieces as fit on a page
function cut(name, level) {
  const joints = length => {
    const count = Math.ceil(length / (PAGE - 2 * PADDING));
    return Array.from({ length: count }, (_, i) => [i, i + 1].map(joint => Math.round(joint * length / count)));
  };
  const columns = joints(level.width), rows = joints(level.height), whole = columns.length * rows.length === 1;
  return rows.flatMap(([top, bottom]) =>
    columns.map(([left, right]) => ({ name, level, left, top, width: right - left, height: bottom - top,
      covers: whole ? undefined : [left / level.width, top / level.height, right / level.width, bottom / level.height] })
    )
  );
}

// of several widths the one that takes the most pieces, and then the fewest pixels
function tightestPage(pieces) {
  const widest = Math.max(...pieces.map(piece => piece.width)) + 2 * PADDING, tried = [];
  for (let width = PAGE; width >= widest; width -= 128) tried.push(filledPage(pieces, width));
  const area = list => list.reduce((sum, piece) => sum + piece.width * piece.height, 0);
  return tried.sort((a, b) => area(a.left) - area(b.left) || a.size[0] * a.size[1] - b.size[0] * b.size[1])[0];
}

// Each piece goes into the uppermost free rectangle that takes it. Free rectangles are as large as they can be, and overlap.
function filledPage(pieces, pageWidth) {
  const placed = [], left = [], size = [0, 0];
  let free = [[0, 0, pageWidth, PAGE]]; // left, top, right, bottom
  for (const piece of pieces) {
    const width = piece.width + 2 * PADDING, height = piece.height + 2 * PADDING;
    const [room] = free.filter(([l, t, r, b]) => r - l >= width && b - t >= height).sort((a, b) => a[1] - b[1] || a[0] - b[0]);
    if (!room) {
      left.push(piece);
      continue;
    }
    const taken = [room[0], room[1], room[0] + width, room[1] + height];
    placed.push({ ...piece, x: taken[0] + PADDING, y: taken[1] + PADDING });
    size.forEach((side, axis) => size[axis] = Math.max(side, taken[axis + 2]));
    free = withoutEnclosed(free.flatMap(rectangle => around(rectangle, taken)));
  }
  return { size, placed, left };
}

function around(rectangle, [left, top, right, bottom]) {
  const [l, t, r, b] = rectangle;
  if (left >= r || right <= l || top >= b || bottom <= t) return [rectangle];
  return [[l, t, left, b], [right, t, r, b], [l, t, r, top], [l, bottom, r, b]].filter(rest => rest[0] < rest[2] && rest[1] < rest[3]);
}

function withoutEnclosed(rectangles) {
  const holds = (a, b) => a[0] <= b[0] && a[1] <= b[1] && a[2] >= b[2] && a[3] >= b[3];
  return rectangles.filter((inner, i) => !rectangles.some((outer, k) => k !== i && holds(outer, inner) && (k < i || !holds(inner, outer))));
}
