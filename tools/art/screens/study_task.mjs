// The making of a practice task, over the teacher's page.
import { screen, text } from '../kit/compose.mjs';
import { C, T } from '../kit/palette.mjs';
import { page } from '../ui/pages.mjs';
import { button, dimmer, field, popUp } from '../ui/ui.mjs';

const TABS = [['task', 'Tasks'], ['trophy', 'Game Stats'], ['group', 'Manage Group']];
screen('study_task', w => {
  const x = w / 2 - 520, wide = (side, y, style, icon, label) => button(w / 2 + side * 270, y, { w: 500, style, icon, label });
  return page(w, 'study', 'Class 3b', TABS, 0, () => '') + dimmer(w, 1080) + popUp(x - 70, 140, 1180, 860, 'Practice task') +
    field(x, 248, 1040, 104, 'Five steps up', { typed: true }) + field(x, 416, 1040, 200, 'What should the students do?') +
    text('Runs to finish', x + 4, 728, T.text.row, C.ink, 'start') + field(x + 300, 662, 200, 104, '3', { typed: true }) +
    wide(1, 714, 'CommonBlue', 'scale', 'Change exercise') + wide(-1, 886, 'CommonBlue', 'save', 'Save for later') +
    wide(1, 886, 'Yes', 'group', 'Hand out');
});
