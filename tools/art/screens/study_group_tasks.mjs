// The lists of a study group: a teacher's tasks, the results of one, and a student's tasks. All rows are one strip with columns.
import { place, screen, stretch, text } from '../kit/compose.mjs';
import { C, T } from '../kit/palette.mjs';
import { genre, ROW, strip } from '../ui/cards.mjs';
import { page } from '../ui/pages.mjs';
import { badge, bar, button, many, portrait, strong } from '../ui/ui.mjs';

const TABS = [['task', 'Tasks'], ['trophy', 'Game Stats'], ['group', 'Manage Group']];
const SONGS = [['Natural', 'Hop Hop Home', 'Traditional'], ['Pop', 'Moon Biscuit', 'Juno'], ['Classic', 'Old Bridge', 'Traditional']];

const difficulties = (x, y) =>
  ['Easy', 'Medium', 'Hard'].map((word, i) =>
    button(x + 84 + i * 180, y, { w: 168, style: i ? 'NoteLengthOff' : 'NoteLengthOn',
      picture: many(i + 1, peak => place('ui/peak', { x: 34 * (peak - i / 2), y: 4, s: .56, tint: [C.easy, C.medium, C.hard][i] })) +
        strong(word, 0, 34, T.text.small, C.ink) })
  ).join('');
const progress = (x, y, words, share) =>
  strong(words, x, y - 8, T.text.row, C.ink) + (share < 1 ? bar(x - 100, y + 28, 200, share, C.yes) : place('ui/tick', { x, y: y + 30, s: .62 }));
// draw(entry, middle of the row, its right end)
const rows = (x, y, w, entries, draw) => entries.map((entry, i) => strip(x, y + i * ROW, w, i) + draw(entry, y + i * ROW + 70, x + w, i)).join('');
const song = (x, m, [world, name, artist]) =>
  genre(world, x + 76, m, 116) + strong(name, x + 148, m - 4, T.text.heading, C.ink, 'start') +
  text(artist, x + 148, m + 40, T.text.body, C.inkSoft, 'start');

screen('study_group_tasks',
  w =>
    page(w, 'study', 'Game Songs', TABS, 0,
      (x, y, pw) =>
        difficulties(x + 40, y + 106) + button(x + pw - 185, y + 106, { w: 290, style: 'Yes', icon: 'plus', label: 'New task', size: T.text.body }) +
        rows(x + 40, y + 190, pw - 80, SONGS,
          (entry, m, end, i) =>
            song(x + 40, m, entry) + progress(end - 400, m, ['40%', '100%', '75%'][i], [.4, 1, .75][i]) +
            button(end - 208, m, { w: 104, h: 104, style: 'No', icon: 'delete' }) +
            button(end - 78, m, { w: 124, h: 104, style: 'ListItemButton', icon: 'arrow_right' }))));

screen('study_group_results',
  w =>
    page(w, 'study', 'Game Songs', TABS, 0,
      (x, y, pw) =>
        stretch('ui/well', x + 40, y + 50, pw - 80, 140) + strong('Hop Hop Home', x + 76, y + 112, T.text.heading, C.ink, 'start') +
        text('Play it to the end by Friday.', x + 76, y + 160, T.text.body, C.ink, 'start') +
        rows(x + 40, y + 210, pw - 80, [['Amina', 6, 3], ['Ben', 2, 0], ['Chiara', 6, 2], ['Dao', 4, 0], ['Elif', 6, 1]],
          ([name, levels, stars], m, end) =>
            portrait(x + 116, m + 4, 58, [C.straw89, C.straw89], { plain: true }) + strong(name, x + 188, m + 15, T.text.heading, C.ink, 'start') +
            progress(end - 340, m, levels < 6 ? `${levels} / 6` : 'Completed', levels / 6) + badge(end - 110, m - 8, 'bronze', stars, .84))));

screen('study_group_student', w => page(w, 'study', 'Game Songs', TABS.slice(0, 2), 0, (x, y, pw) =>
  difficulties(x + 40, y + 106) +
  rows(x + 40, y + 190, pw - 80, SONGS,
    (entry, m, end, i) =>
      song(x + 40, m, entry) + progress(end - 460, m, ['1 / 6', 'Completed', '4 / 5'][i], [1 / 6, 1, .8][i]) +
      (i === 1 ? badge(end - 260, m - 8, 'bronze', 3, .84) : button(end - 90, m, { w: 148, h: 104, icon: 'play' })))));
