// The wheel with its play button on the axle; a star for each spin that is left.
import { group, place, screen } from '../kit/compose.mjs';
import { C, T } from '../kit/palette.mjs';
import { birdAt } from '../bird/moves.mjs';
import { room } from '../ui/pages.mjs';
import { back, banner, button, counter, many, strong } from '../ui/ui.mjs';

const PRIZES = [20, 40, 30, 1, 20, 60, 30, 50];
const field = i =>
  group({ rot: i * 45 }, place(PRIZES[i] > 1 ? 'ui/coin' : 'ui/diamond', { y: -296 }) + strong(PRIZES[i], 0, -160, T.text.title, C.cream));
screen('spin_wheel', w => {
  const x = w / 2 + 260, y = 560, side = w / 2 - 430;
  return room(w, 'practice') + place('ui/wheel_stand', { x, y }) + group({ x, y }, place('ui/wheel') + many(PRIZES.length, field)) +
    place('ui/wheel_pointer', { x, y: y - 460 }) + button(x, y, { icon: 'play', round: true, w: 184, h: 184 }) +
    back() + group({ x: side, y: 240, s: .72 }, banner(0, 0, 740, 'Lucky wheel')) +
    many(2, i => place('ui/star', { x: side - 60 + i * 120, y: 380, s: .55 })) + birdAt('idle', 0, { x: side, y: 880, s: 1.1 }).picture +
    counter('diamond', side - 250, 1000, 200, '48') + counter('coin', side - 20, 1000, 270, '1250');
});
