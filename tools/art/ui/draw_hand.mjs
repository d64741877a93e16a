// The hand of the hints: a paper glove with a scalloped cuff. 0, 0 is the tip of its finger.
import { C } from '../kit/palette.mjs';
import { circ, dim, part, rr, sm } from '../kit/paper.mjs';

const GLOVE = C.straw99, FOLD = C.sand89, EDGE = C.violet41;

// reach: the length of the finger that shows; lift: how far above the page the hand is, which its shadow tells
function hand(p, reach, lift) {
  const y = reach, finger = rr(-17, -8, 36, y + 60, 18);
  const knuckles = [[17, y - 14], [45, y - 5], [71, y + 8]].map(([x, top]) => rr(x, top, 31, 62, 15.5));
  const palm = sm([[-17, y + 20, 1], [102, y + 40, 1], [99, y + 82], [82, y + 116, 1], [4, y + 116, 1], [-16, y + 88]]);
  const thumb = sm([[8, y + 108, 1], [-24, y + 86], [-52, y + 44], [-50, y + 22], [-30, y + 24], [-4, y + 56, 1]]);
  const cuff = `M-6 ${y + 112}` + 'a12.5 11 0 0 1 25 0'.repeat(4) + `L98 ${y + 150}H-10Z`, all = [finger, ...knuckles, palm, thumb, cuff];
  p.raw('<g transform="rotate(-24)">');
  p.shadow(all.join(''), { dx: lift * .2, dy: lift, blur: 6 + lift * .6, a: .34 });
  for (const d of all) p.line(d, EDGE, 9); // a darker sheet below, or it would be lost on cream paper
  for (const d of [...knuckles].reverse()) p.sheet(d, C.straw96, { sh: { dx: 2, dy: 0, blur: 3, a: .3 }, e: 0, g: .05 });
  for (const d of [finger, palm, thumb]) p.flat(d, GLOVE);
  p.flat(`M2 -8A18 18 0 0 1 19 10V${y + 36}L44 ${y + 116}H30L2 ${y + 40}Z`, FOLD, .45);
  p.flat(sm([[19, y + 36, 1], [102, y + 44, 1], [99, y + 82], [82, y + 116, 1], [44, y + 116, 1]]), FOLD, .7);
  p.line(`M-17 ${y + 40}Q-14 ${y + 56} -4 ${y + 66}`, dim(FOLD, .15), 3.5);
  p.sheet(cuff, C.coral, { sh: { dx: 0, dy: -2, blur: 4, a: .2 }, e: 0, g: .14 });
  p.sheet(circ(70, y + 132, 7), C.gold, { sh: false, e: 1 });
  p.raw('</g>');
}
part('ui/hand', [-50, -36, 250, 290], p => hand(p, 66, 16));
part('ui/hand_pressing', [-50, -36, 250, 290], p => hand(p, 52, 5));
part('ui/hand_touch', [-80, -80, 160, 160], p => {
  p.flat(circ(0, 0, 44), C.straw99, .45);
  p.line(circ(0, 0, 46), C.gold, 9);
  p.line(circ(0, 0, 68), C.straw99, 6, .8);
});
part('ui/hand_glow', [-150, -150, 300, 300],
  p => p.flat(circ(0, 0, 148), p.radial([[0, C.straw97, .95], [.45, C.yellow91, .55], [1, C.yellow91, 0]], 0, 0, 148)));
