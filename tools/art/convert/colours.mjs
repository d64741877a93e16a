// Colours by their names in the look, as content/ wants them.
import { look } from '../../look/look.mjs';

const places = new Map();
function collect(value, place) {
  if (typeof value === 'string' && /^#[0-9a-f]{6}$/.test(value) && !places.has(value)) places.set(value, place);
  if (typeof value !== 'object' || value === null) return;
  for (const [key, inner] of Object.entries(value).slice(0, Array.isArray(value) ? 10 : undefined)) collect(inner, `${place}/${key}`);
}
for (const table of ['paints', 'coats', 'rooms', 'maps', 'scenery']) collect(look[table], `@look/${table}`);

// A colour that the look doesn't know, such as a mix of two, stays a number.
export const named = tint => places.get(tint) ?? tint;
