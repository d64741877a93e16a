// Before a level, about its song, and after a song's last level. Over the dimmed map.
import { place, screen, stretch, text } from '../kit/compose.mjs';
import { C, T } from '../kit/palette.mjs';
import { bird } from '../bird/bird.mjs';
import { badge, banner, button, dimmer, icon, panel, popUp, strong } from '../ui/ui.mjs';
import { map } from '../world/maps.mjs';

const behind = w => map('universal', { levels: [3, 2, 1, 0, 'locked'], selected: 1, w }) + dimmer(w, 1080);
const row = (x, y, w, h) => stretch('ui/row', x, y, w, h, { tint: C.panelRow2 });

screen('level_confirmation', w => {
  const x = w / 2 - 580, m = x + 790;
  return behind(w) + popUp(x, 220, 1160, 700, 'Level 2') + place('world/ground_shadow', { x: x + 298, y: 816, s: 1.43 }) +
    bird({ x: x + 290, y: 796, s: 1.12 })
    + place('ui/star', { x: m - 191, y: 540, rot: -12 }) + place('ui/star_place', { x: m + 191, y: 540, rot: 12 }) +
    place('ui/star', { x: m, y: 497, s: 1.35 })
    + button(m, 739, { icon: 'play', style: 'Action', w: 432, h: 152, iconSize: 104 });
});

screen('song_info', w => {
  const x = w / 2 - 560, facts = [['star', 'Difficulty', 'Easy'], ['scale', 'Key and scale', 'C Major'], ['metronome', 'Tempo', '96']];
  return behind(w) + popUp(x, 234, 1120, 672, 'About the music') + strong('Twinkle, Twinkle', w / 2, 393, T.text.title, C.ink)
    + text('Traditional', w / 2, 466, T.text.row, C.inkSoft) + facts.map(([picture, label, value], i) => {
      const y = 550 + i * 124;
      return row(x + 60, y - 56, 1000, 112) + icon(picture, x + 124, y, 68, C.second) + text(label, x + 184, y + 14, T.text.row, C.inkSoft, 'start')
        + strong(value, x + 1020, y + 14, T.text.row, C.ink, 'end');
    }).join('');
});

screen('song_complete', w => {
  const x = w / 2 - 270, m = x + 470;
  return behind(w) + place('ui/rays', { x: m, y: 230, s: 2.6 }) + place('world/ground_shadow', { x: x - 200, y: 1004, s: 2.2 })
    + bird({ x: x - 212, y: 976, s: 1.72, eye: 'happy', open: 1, wing: 70, farWing: -66, tail: 12, crest: -8 })
    + panel(x, 330, 940, 670) + banner(m, 440, 800, 'Song complete!') + badge(m, 195, 'gold', 3, 2.5)
    + row(x + 56, 560, 828, 170) + strong('Twinkle, Twinkle', m, 666, T.text.title, C.ink)
    + button(m, 858, { icon: 'arrow_right', style: 'Action', w: 432, h: 152, iconSize: 104 });
});
