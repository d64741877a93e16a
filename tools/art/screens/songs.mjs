// The road into a song: an island's list, and the choice of what to do with a pack. Both stand on the hub's sky.
import { box, group, place, screen, text } from '../kit/compose.mjs';
import { C, T } from '../kit/palette.mjs';
import { bird } from '../bird/bird.mjs';
import { instrument, strip } from '../ui/cards.mjs';
import { back, badge, banner, button, counter, icon, panel, peaks, popUp, strong } from '../ui/ui.mjs';
import { island } from '../world/hub.mjs';

const sky = w => box(0, 0, w, 1080, T.places.profile.slice(0, 2), { name: 'Sky' });
const SONGS = [
  { name: 'Twinkle, Twinkle', by: 'Traditional · C Major', lead: 'Piano_Upright', badge: 'gold' },
  { name: 'Twinkle, Twinkle', by: 'Traditional · C Major', lead: 'Piano_Upright', extreme: true, playing: true },
  { name: 'Jasmine Flower', by: 'Traditional · F Major', lead: 'Misc_Marimba', level: 3 },
  { name: 'Jasmine Flower', by: 'Traditional · F Major', lead: 'Misc_Marimba', extreme: true },
];

// who can't read knows a song by the instrument of its tune, and the extreme one by the die
function row(x, y, w, o) {
  const m = y + 86, note = o.extreme ? 'Extreme Play!' : o.level && 'Level ' + o.level;
  return strip(x, y, w, o.extreme ? 1 : 0, 172) + place('ui/round_face', { x: x + 92, y: m, s: .92, tint: T.worlds.Natural })
    + instrument(o.lead, x + 92, m, 104) + (o.badge ? badge(x + 140, m + 26, o.badge, 3, .7) : '')
    + strong(o.name, x + 200, m - 20, T.text.heading, C.ink, 'start') + text(o.by, x + 200, m + 20, T.text.small, C.inkSoft, 'start')
    + (note ? icon(o.extreme ? 'random' : 'star', x + 218, m + 52, 36, o.extreme ? C.warning : C.second) : '')
    + (note ? strong(note, x + 244, m + 62, T.text.small, o.extreme ? C.warning : C.second, 'start') : '')
    + peaks(x + w - 390, m - 16, 1, .8) + text('[Easy]', x + w - 390, m + 50, T.text.small, C.inkSoft)
    + button(x + w - 246, m, { style: 'ListItemButton', icon: o.playing ? 'pause' : 'sound' })
    + button(x + w - 98, m, { w: 148, h: 124, icon: 'play', iconSize: 80 });
}

screen('song_list', w =>
  sky(w) + island('universal', { x: 160, y: 560, s: .4 }, { front: true }) + panel(316, 170, w - 356, 1040) + back()
  + banner(700, 128, 600, 'Universal') + counter('diamond', w - 460, 70, 190, 24) + counter('coin', w - 250, 70, 210, 1380)
  + SONGS.map((song, i) => row(356, 220 + i * 182, w - 436, song)).join('') + strong('Stay Tuned!', w / 2 + 138, 1030, T.text.heading, C.inkSoft));

const CHOICES = [
  ['Puzzle', 'Puzzles', 'world/map_drum_universal'],
  ['Concert', 'Concert', 'world/hub_stage'],
  ['Composer', 'Composer', 'world/hub_composer'],
];
screen('song_mode', w =>
  sky(w) + popUp(w / 2 - 620, 190, 1240, 740, 'Twinkle, Twinkle') + text('Traditional', w / 2, 330, T.text.row, C.inkSoft)
  + CHOICES.map(([style, label, picture], i) =>
    group({ name: label, x: w / 2 + (i - 1) * 384, y: 590 },
      button(0, 0, { style: 'SongMode' + style, w: 352, h: 400 }) + place(picture, { y: 96, s: i ? .9 : 1 })
        + (i ? '' : bird({ y: -24, s: .5 })) + strong(label, 0, 160, T.text.button, i < 2 ? C.cream : C.ink)
        + (i == 2 ? place('ui/padlock', { y: -30, s: 1.5 }) : ''))
  ).join('')
  + text('Finish more levels to open this.', w / 2, 872, T.text.body, C.inkSoft));
