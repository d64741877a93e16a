// The bird tries an owned hat on.
import { place, screen, text } from '../kit/compose.mjs';
import { C, T } from '../kit/palette.mjs';
import { birdAt } from '../bird/moves.mjs';
import { room } from '../ui/pages.mjs';
import { button, dimmer, popUp } from '../ui/ui.mjs';

screen('hat_selection', w => {
  const x = w / 2;
  return room(w, 'shop') + dimmer(w, 1080) + popUp(x - 560, 220, 1120, 700, 'Wizard hat') + place('ui/rays', { x: x - 260, y: 590, s: .66 }) +
    birdAt('idle', 0, { hat: 'wizard', x: x - 250, y: 820, s: 1.1 }).picture +
    text('Shall the bird wear this hat?', x + 250, 500, T.text.body, C.ink) +
    button(x + 250, 750, { style: 'Yes', icon: 'hat', label: 'Put it on', w: 440, h: 132 });
});
