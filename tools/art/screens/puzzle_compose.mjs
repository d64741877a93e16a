// Universal world, bridge ground: the phrases of a song to be put in order. Equal phrases share colour and line; one is being heard.
import { place, screen } from '../kit/compose.mjs';
import { bird } from '../bird/bird.mjs';
import { phrase, rest, slot } from '../puzzle/blocks.mjs';
import { hud } from '../puzzle/controls.mjs';
import { backdrop, bank, musician, post, puzzle, wave } from '../puzzle/scenery.mjs';

const world = 'universal', STEP = 164, row = 660, ground = row + 82, first = 590;
const LINE = [o => phrase(2, o), o => slot(4, o), o => rest(4, o), o => phrase(2, o), o => slot(4, o)];
const FLYING = [[7, 480, 380, -4], [11, 760, 300, 3, .6], [4, 1040, 370, -3], [14, 1320, 310, 5]]; // melody, x, y, turn, played

screen('puzzle_compose', width => {
  const xs = LINE.map((_, i) => first + i * STEP);
  let s = backdrop(world, { landmark: 1380, horizon: 690 }) + wave(world, 0, 790) + wave(world, 1, 830);
  s += xs.map((x, i) => post(world, x, row + 50, [[i % 2 ? -1 : 1, 90]])).join('') + wave(world, 2, 880);
  s += LINE.map((draw, i) => draw({ x: xs[i], y: row })).join('');
  s += FLYING.map(([melody, x, y, rot, played]) => phrase(melody, { x, y, rot, played })).join('');
  s += place('puzzle/plant_universal', { x: 108, y: ground + 2, s: 1.1 });
  s += bank(world, 'left', first - 154, ground) + bank(world, 'right', xs.at(-1) + 154, ground);
  s += place('world/ground_shadow', { x: 290, y: ground - 2 }) + bird({ x: 280, y: ground - 26, s: .84, look: [12, -6] });
  s += musician(world, 1620, ground + 8, 'Misc_Marimba') + wave(world, 3, 958) + wave(world, 4, 1016);
  return puzzle(width, world, s, hud(width, { left: ['tempo', 'one'], now: 4 }));
});
