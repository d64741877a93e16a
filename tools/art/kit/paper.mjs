// The paper kit: every shape of the game is a "sheet" = soft shadow + lit cut edge + face with a faint warm-to-cool fall.
import { C } from './palette.mjs';

const cl = v => Math.max(0, Math.min(255, Math.round(v)));
export const rgb = h => {
  h = h.replace('#', '');
  return [0, 2, 4].map(i => parseInt(h.slice(i, i + 2), 16));
};
export const hex = a => '#' + a.map(v => cl(v).toString(16).padStart(2, '0')).join('');
export const multiply = (a, b) => hex(rgb(a).map((v, i) => v * rgb(b)[i] / 255)); // a tint, as the game applies it
// what a group is tinted with goes on to its children; only plain paper has a pair of colours, upper one first
export const passOn = (outer, own) => (!outer || !own ? outer ?? own : Array.isArray(own) ? own.map(c => multiply(outer, c)) : multiply(outer, own));
export const mix = (a, b, t) => {
  const A = rgb(a), B = rgb(b);
  return hex(A.map((v, i) => v + (B[i] - v) * t));
};
export const SUN = C.straw93, SHADE = C.shadow;
// light keeps the colour rich: first brighter, then a little sun
export const lit = (c, t = .14) => {
  const a = rgb(c), f = Math.min(1 + t * 1.1, 255 / Math.max(...a));
  return mix(hex(a.map(v => v * f)), SUN, t * (f < 1.1 ? .8 : .45));
};
export const dim = (c, t = .12) => mix(c, SHADE, t);
const n = v => +v.toFixed(2);

// smooth closed/open path through points; a third value 1 makes a sharp corner, k is roundness
export function sm(p, { open = false, k = 1 / 6 } = {}) {
  const N = p.length, at = i => open ? p[Math.max(0, Math.min(N - 1, i))] : p[(i + N) % N];
  let d = `M${n(p[0][0])} ${n(p[0][1])}`;
  for (let i = 0; i < (open ? N - 1 : N); i++) {
    const a = at(i - 1), b = at(i), c = at(i + 1), e = at(i + 2);
    const h1 = b[2] ? [b[0] + (c[0] - b[0]) * .3, b[1] + (c[1] - b[1]) * .3] : [b[0] + (c[0] - a[0]) * k, b[1] + (c[1] - a[1]) * k];
    const h2 = c[2] ? [c[0] + (b[0] - c[0]) * .3, c[1] + (b[1] - c[1]) * .3] : [c[0] - (e[0] - b[0]) * k, c[1] - (e[1] - b[1]) * k];
    d += `C${n(h1[0])} ${n(h1[1])} ${n(h2[0])} ${n(h2[1])} ${n(c[0])} ${n(c[1])}`;
  }
  return d + (open ? '' : 'Z');
}
export const circ = (x, y, r, ry = r) =>
  `M${n(x - r)} ${n(y)}A${n(r)} ${n(ry)} 0 1 1 ${n(x + r)} ${n(y)}A${n(r)} ${n(ry)} 0 1 1 ${n(x - r)} ${n(y)}Z`;
export const rr = (x, y, w, h, r) =>
  `M${n(x + r)} ${n(y)}H${n(x + w - r)}A${r} ${r} 0 0 1 ${n(x + w)} ${n(y + r)}V${n(y + h - r)}A${r} ${r} 0 0 1 ${n(x + w - r)} ${n(y + h)}H${
    n(x + r)
  }A${r} ${r} 0 0 1 ${n(x)} ${n(y + h - r)}V${n(y + r)}A${r} ${r} 0 0 1 ${n(x + r)} ${n(y)}Z`;
// deterministic noise
export const rnd = s => () => ((s = Math.imul(s ^ (s >>> 15), 2246822519) + 0x9e3779b9 | 0, s ^= s >>> 13) >>> 0) / 4294967296;

export const drawn = {}; // name: { box, tile, border, air, drawing }; tools/parts.mjs fills it

// One sprite: name = family/name; box = [x, y, w, h] around the drawing, whose origin (0, 0) is the pivot.
// Two special boxes: a tile is cut at its edges, so that the next one joins it; a sliced part keeps its borders when it is stretched.
export const tile = box => ({ box, tile: true });
// border: [left, top, right, bottom] that never stretches, measured from the visible shape; air: room for the shadow outside that shape
export const sliced = (box, border, air = 0) => ({ box, border: four(border), air: four(air) });
const four = v => (Array.isArray(v) ? v : [v, v, v, v]);

export class Part {
  constructor(name, box) {
    Object.assign(this, { name, defs: '', out: '', i: 0 }, Array.isArray(box) ? { box } : box);
  }
  id() {
    return this.name.replace('/', '-') + '-' + (this.i++);
  }
  raw(s) {
    this.out += s;
    return this;
  }
  grad(stops, v = [0, 0, 1, 1], user = false) {
    const id = this.id();
    this.defs += `<linearGradient id="${id}" x1="${v[0]}" y1="${v[1]}" x2="${v[2]}" y2="${v[3]}"${user ? ' gradientUnits="userSpaceOnUse"' : ''}>` +
      stops.map(([o, c, a = 1]) => `<stop offset="${o}" stop-color="${c}"${a < 1 ? ` stop-opacity="${a}"` : ''}/>`).join('') + '</linearGradient>';
    return `url(#${id})`;
  }
  radial(stops, cx, cy, r) {
    const id = this.id();
    this.defs += `<radialGradient id="${id}" gradientUnits="userSpaceOnUse" cx="${cx}" cy="${cy}" r="${r}">` +
      stops.map(([o, c, a = 1]) => `<stop offset="${o}" stop-color="${c}" stop-opacity="${a}"/>`).join('') + '</radialGradient>';
    return `url(#${id})`;
  }
  shadow(d, { dx = 5, dy = 7, blur = 8, a = .26, c = SHADE, steps = Math.max(5, Math.min(14, Math.round(blur / 1.2))), rule = '' } = {}) {
    const q = +(1 - Math.pow(1 - a, 1 / steps)).toFixed(4);
    let s = `<g transform="translate(${dx} ${dy})" fill="${c}" stroke="${c}" stroke-linejoin="round"${rule}>`;
    for (let i = 0; i < steps; i++) s += `<path d="${d}" stroke-width="${n(2 * blur * (1 - Math.sqrt((i + .5) / steps)))}" opacity="${q}"/>`;
    this.out += s + '</g>';
    return this;
  }
  // o: sh = shadow options or false; e = cut edge width; g = strength of light fall; fill = own paint
  sheet(d, c, o = {}) {
    const { sh = {}, e = 2, g = .1, edge = lit(c, .5), fill, v, tr } = o;
    if (tr) this.out += `<g transform="${tr}">`;
    const rule = o.hole ? ' fill-rule="evenodd"' : '';
    if (sh) this.shadow(d, { ...sh, rule });
    if (e) this.out += `<path d="${d}" transform="translate(${n(-e * .7)} ${n(-e)})" fill="${edge}"${rule}/>`;
    this.out += `<path d="${d}" fill="${fill || (g ? this.grad([[0, lit(c, g)], [.5, c], [1, dim(c, g)]], v) : c)}"${rule}/>`;
    if (tr) this.out += '</g>';
    return this;
  }
  flat(d, c, a = 1) {
    this.out += `<path d="${d}" fill="${c}"${a < 1 ? ` opacity="${a}"` : ''}/>`;
    return this;
  }
  line(d, c, w, a = 1) {
    this.out += `<path d="${d}" fill="none" stroke="${c}" stroke-width="${w}" stroke-linecap="round" stroke-linejoin="round"${
      a < 1 ? ` opacity="${a}"` : ''
    }/>`;
    return this;
  }
  // a folded leaf: lit half and shaded half, root at x,y
  leaf(x, y, len, w, rot, c, o = {}) {
    const b = o.bend ?? .08, L = len, m = b * L;
    const whole = `M0 0C${n(L * .25)} ${n(-w * .75 - m)} ${n(L * .7)} ${n(-w * .6 - m)} ${n(L)} 0C${n(L * .7)} ${n(w * .6 - m)} ${n(L * .25)} ${
      n(w * .75 - m)
    } 0 0Z`;
    const half = `M0 0C${n(L * .25)} ${n(-m)} ${n(L * .7)} ${n(-m)} ${n(L)} 0C${n(L * .7)} ${n(w * .6 - m)} ${n(L * .25)} ${n(w * .75 - m)} 0 0Z`;
    this.out += `<g transform="translate(${n(x)} ${n(y)}) rotate(${n(rot)})">`;
    if (o.sh !== false) this.shadow(whole, { dx: 3, dy: 3, blur: 5, a: .22, ...(o.sh || {}) });
    const up = Math.cos(rot * Math.PI / 180) >= 0;
    this.out += `<path d="${whole}" fill="${up ? lit(c, .22) : dim(c, .14)}"/><path d="${half}" fill="${up ? dim(c, .1) : lit(c, .16)}"/></g>`;
    return this;
  }
  // a folded feather hanging from x,y: round tip, crease down the middle, lit half towards the sun
  feather(x, y, len, w, rot, c, o = {}) {
    const L = len, h = w / 2, t = o.tip ?? .3;
    const A = `C${n(L * .2)} ${n(-h * .9)} ${n(L * .45)} ${n(-h * 1.15)} ${n(L * (1 - t))} ${n(-h)}C${n(L * (1 - t * .3))} ${n(-h * .85)} ${n(L)} ${
      n(-h * .4)
    } ${n(L)} 0`;
    const B = `C${n(L)} ${n(h * .4)} ${n(L * (1 - t * .3))} ${n(h * .85)} ${n(L * (1 - t))} ${n(h)}C${n(L * .45)} ${n(h * 1.15)} ${n(L * .2)} ${
      n(h * .9)
    } 0 0Z`;
    const flip = Math.sin((rot + 45) * Math.PI / 180) > 0 && Math.cos(rot * Math.PI / 180) < .3;
    this.out += `<g transform="translate(${n(x)} ${n(y)}) rotate(${n(rot)})">`;
    const r = -rot * Math.PI / 180, S = { dx: 3, dy: 4, blur: 6, a: .26, ...(o.sh || {}) };
    if (o.sh !== false) {
      this.shadow('M0 0' + A + B, { ...S, dx: n(S.dx * Math.cos(r) - S.dy * Math.sin(r)), dy: n(S.dx * Math.sin(r) + S.dy * Math.cos(r)) });
    }
    const L1 = lit(c, .2), D1 = dim(c, .1);
    this.out += `<path d="M0 0${A}${B}" fill="${flip ? D1 : L1}"/><path d="M0 0H${n(L)}${B}" fill="${flip ? L1 : D1}"/></g>`;
    return this;
  }
  save() {
    const { name, box, tile, air = [0, 0, 0, 0] } = this, border = this.border?.map((v, i) => v && v + air[i]);
    if (name in drawn) throw new Error(`Two parts are called "${name}"`);
    drawn[name] = { box, tile, border, air, drawing: `<defs>${this.defs}</defs>${this.out}` };
  }
}
export function part(name, box, draw) {
  const p = new Part(name, box);
  draw(p);
  p.save();
}
// for a file that draws one family: partsOf('band')('frog_head', …) is the part band/frog_head
export const partsOf = family => (name, box, draw) => part(family + (family.includes('/') ? '' : '/') + name, box, draw);
