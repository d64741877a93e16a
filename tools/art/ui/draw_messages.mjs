// The pictures of the hub's messages: a round window on the sun's rings and a hill, with the game's own things in it.
import '../bird/draw_hats.mjs';
import './draw_things.mjs';
import { C } from '../kit/palette.mjs';
import { circ, drawn, part, rr } from '../kit/paper.mjs';
import { disc, noteSign, range, SMALL, star } from '../kit/shapes.mjs';

const put = (p, name, x, y, scale, turn = 0) =>
  p.raw(`<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${drawn[name].drawing}</g>`);
const turned = (p, x, y, turn, draw) => (p.raw(`<g transform="translate(${x} ${y}) rotate(${turn})">`), draw(), p.raw('</g>'));
const sparkles = (p, ...places) =>
  places.forEach(([x, y, r]) => p.sheet(star(r, r * .4, 4), C.straw99, { sh: SMALL, e: 0, g: 0, tr: `translate(${x} ${y})` }));

const picture = (name, rings, hill, draw) =>
  part('ui/message_' + name, [-234, -234, 468, 468], p => {
    rings.forEach((c, i) => p.sheet(disc(212 - i * 44, 12), c, { sh: i ? SMALL : {}, g: .05 }));
    p.sheet('M-188 98C-90 60 60 66 192 90A212 212 0 0 1 -188 98Z', hill[0], { sh: { dx: 0, dy: -3, blur: 6, a: .18 } });
    p.sheet('M-152 148C-60 118 70 128 156 144A212 212 0 0 1 -152 148Z', hill[1], { sh: { dx: 0, dy: -3, blur: 6, a: .18 } });
    draw(p);
  });

picture('tune', [C.mist82, C.straw86, C.straw89, C.straw97], [C.green73, C.green61], p => {
  [[-118, 74, C.coral, -5], [0, 22, C.gold, 3], [118, -34, C.blue62, -3]].forEach(([x, y, c, turn]) => {
    p.sheet(rr(x - 8, y, 16, 150 - y - Math.abs(x) * .2, 6), C.green53, { sh: SMALL });
    turned(p, x, y, turn, () => {
      p.sheet(rr(-52, -46, 104, 92, 22), C.cream).sheet(rr(-44, -38, 88, 76, 16), c, { sh: false, e: 0 });
      p.flat(circ(-17, -10, 6), C.ink).flat(circ(17, -10, 6), C.ink).flat(circ(0, 14, 10, 12), C.ink).flat(circ(0, 20, 6, 5), C.red75);
    });
  });
  noteSign(p, -112, -52, 74, 2, C.violet52);
  noteSign(p, -10, -112, 84, 2, C.violet52);
});
picture('hat', [C.violet77, C.dusk84, C.mauve91, C.straw97], [C.violet61, C.violet48], p => {
  put(p, 'bird/hat_wizard', 0, 92, 1.28, -4);
  sparkles(p, [-128, -56, 28], [136, 0, 20], [-76, -138, 17]);
});
picture('treasure', [C.mist82, C.straw86, C.straw89, C.straw97], [C.teal73, C.teal57], p => {
  put(p, 'ui/heart', 4, -66, 1.75, 6);
  for (const [x, y] of [[-138, 78], [-62, 104], [-92, 34]]) put(p, 'ui/coin', x, y, 1.25, x);
  put(p, 'ui/diamond', 100, 74, 1.7, 10);
  sparkles(p, [-128, -72, 22], [138, -44, 26]);
});
picture('challenge', [C.orange84, C.yellow87, C.straw89, C.straw97], [C.green73, C.green61], p => {
  turned(p, -12, -4, -5, () => {
    p.sheet(rr(-122, -122, 244, 250, 26), C.cream).sheet('M-122 -56V-96Q-122 -122 -96 -122H96Q122 -122 122 -96V-56Z', C.coral, { sh: SMALL });
    for (const x of [-62, 62]) p.sheet(rr(x - 9, -146, 18, 52, 9), C.violet48, { sh: SMALL });
    for (const i of range(7)) {
      const x = -81 + i % 4 * 54, y = -8 + Math.floor(i / 4) * 66;
      p.flat(circ(x, y, 21), i < 5 ? C.green69 : C.sand89);
      if (i < 5) p.line(`M${x - 10} ${y}l7 8l13 -16`, C.cream, 6);
    }
  });
  put(p, 'ui/star', 106, 86, .88, 10);
});

// a device full of notes: one more finds no room
part('ui/full_device', [-130, -150, 260, 300], p => {
  p.sheet(rr(-92, -66, 184, 200, 24), C.dusk45, { e: 2.5 }).flat(rr(-76, -50, 152, 164, 12), C.straw97).flat(circ(0, 124, 5), C.dusk84);
  const paints = [C.green69, C.coral, C.blue62, C.gold, C.violet61, C.green69, C.coral, C.blue62, C.gold];
  range(9).forEach(i => p.sheet(rr(-72 + i % 3 * 49, -44 + Math.floor(i / 3) * 52, 46, 49, 10), paints[i], { sh: SMALL, e: 1.5 }));
  turned(p, 8, -88, 9, () => {
    p.sheet(rr(-40, -40, 80, 80, 18), C.cream).sheet(rr(-33, -33, 66, 66, 13), C.violet77, { sh: false, e: 0 });
    p.flat(circ(-13, -6, 5), C.ink).flat(circ(13, -6, 5), C.ink).line('M-11 17Q0 7 11 17', C.ink, 5);
  });
  put(p, 'ui/news', 84, -66, 1.15);
});
