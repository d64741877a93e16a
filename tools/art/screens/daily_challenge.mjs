// Today's musician and theme, Play, and the week: played, missed, today, to come. Then the same when today is done.
import { box, cutout, place, screen, stretch, text } from '../kit/compose.mjs';
import { C, T } from '../kit/palette.mjs';
import { popUpMusician } from '../band/musicians.mjs';
import { bird } from '../bird/bird.mjs';
import { strip } from '../ui/cards.mjs';
import { button, dimmer, icon, many, popUp, strong } from '../ui/ui.mjs';
import { hub } from '../world/hub.mjs';

const TODAY = 3, MISSED = 1;
function day(x, y, i, isDone) {
  const paper = i === TODAY
    ? box(x - 59, y - 59, 118, 118, [C.yellow91, C.amber84], { r: 32 })
    : box(x - 50, y - 50, 100, 100, i === MISSED ? C.sand79 : C.cream, { r: 26 });
  return paper + (isDone ? place('ui/tick', { x, y }) : strong(i + 1, x, y + 17, T.text.heading, C.inkSoft));
}

function challenge(w, isDone) {
  const m = w / 2, side = m + 298;
  let s = hub('universal', w) + dimmer(w, 1080) + popUp(m - 560, 175, 1120, 770, 'Daily challenge');
  s += box(m - 520, 270, 560, 360, [C.yellow91, C.amber84], { r: 36 }) + cutout(m - 512, 278, 544, 344, place('ui/rays', { x: 272, y: 212, s: .8 })) +
    box(m - 520, 570, 560, 60, [C.orange69, C.brown58], { r: 28 }) + bird({ x: m - 375, y: 582, s: .62 }) +
    popUpMusician('Misc_Marimba', { x: m - 150, y: 590, s: .8 });
  s += strip(side - 222, 270, 444, 0, 140) + icon('melody', side - 140, 340, 92, C.second) + strong('Melody', side + 50, 357, T.text.heading, C.ink);
  s += isDone
    ? place('ui/tick', { x: side + 196, y: 396 }) + icon('calendar', side, 482, 80, C.inkSoft) +
      text('The next challenge', side, 572, T.text.body, C.ink) + text('comes tomorrow.', side, 614, T.text.body, C.ink)
    : button(side, 534, { w: 436, h: 184, style: 'Action', icon: 'play', iconSize: 125 });
  s += stretch('ui/well', m - 524, 648, 1048, 224) + many(7, i => day(m + (i - 3) * 140, 724, i, i !== MISSED && i < TODAY + isDone));
  return s + strong(`${4 - isDone} days left to win 429`, m - 40, 840, T.text.button, C.ink) + place('ui/coin', { x: m + 240, y: 824, s: .67 });
}
screen('daily_challenge', w => challenge(w, 0));
screen('daily_challenge_done', w => challenge(w, 1));
