// The lucky wheel at full size, in the colours of the small one on the hub. The game lays the prizes on its fields.
import { C } from '../kit/palette.mjs';
import { circ, dim, part } from '../kit/paper.mjs';
import { SMALL } from '../kit/shapes.mjs';

const FIELDS = [C.coral, C.gold, C.teal71, C.blue, C.orange79, C.violet65, C.green71, C.plum68], FIELD = 2 * Math.PI / FIELDS.length;
const around = (turn, r) => [r * Math.sin(turn), -r * Math.cos(turn)].map(value => Number(value.toFixed(1)));

// The first field is at the top, the others follow clockwise. It turns, so its shadow lies all around.
part('ui/wheel', [-480, -480, 960, 960], p => {
  p.shadow(circ(0, 0, 410), { dx: 0, dy: 0, blur: 36, a: .4 });
  p.flat(circ(0, 0, 424), C.white).flat(circ(0, 0, 420), C.cream);
  FIELDS.forEach((colour, i) => {
    const slice = from => `M0 0L${around(from * FIELD, 384).join(' ')}A384 384 0 0 1 ${around((i + .5) * FIELD, 384).join(' ')}Z`;
    p.flat(slice(i - .5), colour).flat(slice(i), dim(colour, .1));
  });
  FIELDS.forEach((_, i) => {
    p.flat(circ(...around(i * FIELD, 296), 62), C.cream);
    p.flat(circ(...around((i + .5) * FIELD, 400), 15), C.amber66).flat(circ(...around((i + .5) * FIELD, 400), 11), C.gold);
  });
  p.flat(circ(0, 0, 116), C.cream);
});
part('ui/wheel_stand', [-260, -30, 520, 660], p => { // origin = the axle
  p.sheet('M-60 0H60L220 600H-220Z', C.brown65, { sh: SMALL, e: 3 }).flat('M0 0H60L220 600H0Z', C.brown55);
});
part('ui/wheel_pointer', [-70, -70, 140, 190], p => { // origin = its pin
  p.sheet('M0 96C-20 54 -46 34 -46 0A46 46 0 0 1 46 0C46 34 20 54 0 96Z', C.cream, { sh: SMALL, e: 3 });
  p.flat('M0 74C-15 42 -34 26 -34 0A34 34 0 0 1 34 0C34 26 15 42 0 74Z', C.coral);
  p.flat('M0 -34A34 34 0 0 1 34 0C34 26 15 42 0 74Z', dim(C.coral, .12)).flat(circ(0, 0, 11), C.gold);
});
