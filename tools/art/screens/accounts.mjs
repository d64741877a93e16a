// What grown-ups and pupils fill in: age, consent, name, account, the classroom's sign-in, the role. Over the dimmed hub.
import { place, screen, stretch, text } from '../kit/compose.mjs';
import { C, T } from '../kit/palette.mjs';
import { banner, bannerWidth, button, dimmer, field, panel, popUp, portrait, strong, toggle } from '../ui/ui.mjs';
import { hub } from '../world/hub.mjs';

const GOLD = [C.gold, C.amber77];
// draw(x, y) counts from the upper left corner of the paper
const sheet = (title, [width, height, top], hasExit, draw) => w => {
  const x = (w - width) / 2;
  const frame = hasExit ? popUp(x, top, width, height, title) : panel(x, top, width, height) + banner(w / 2, top + 6, bannerWidth(title), title);
  return hub('universal', w) + dimmer(w, 1080) + frame + draw(x, top);
};
const lines = (words, x, y, size, colour = C.ink) => words.map((line, i) => text(line, x, y + i * size * 1.3, size, colour, 'start', 700)).join('');
const input = (x, y, w, icon, hint, info) => field(x, y, w, 100, hint, { icon }) + text(info, x + 28, y + 140, T.text.small, C.inkSoft, 'start');
const row = (x, y, w, h) => stretch('ui/row', x, y, w, h, { tint: C.panelRow2 });

screen('account_age',
  sheet('How old are you?', [1060, 800, 174], true, (x, y) =>
    portrait(x + 300, y + 390, 155, GOLD) + stretch('ui/well', x + 540, y + 116, 360, 500) +
    button(x + 720, y + 366, { style: 'OutlineWhite', w: 300, h: 132 })
    + ['13', '12', '11'].map((age, i) => strong(age, x + 720, y + 260 + i * 140, 96, C.ink)).join('')
    + button(x + 300, y + 704, { style: 'CommonBlue', icon: 'help', round: true })
    + button(x + 720, y + 704, { style: 'Yes', icon: 'check', label: 'Done', w: 360 })));

screen('account_consent',
  sheet('Your consent', [1288, 640, 254], false, (x, y) =>
    lines([
      'May we collect data about how this game is used? It shows us where',
      'players get stuck, so that we can make the game better.',
      '',
      'We would collect: the screens you open and the buttons you tap; …',
      '',
      'You can say no. All songs and levels stay open.',
    ], x + 64, y + 150, T.text.body)
    + button(x + 266, y + 532, { style: 'ListItemButton', icon: 'eye', label: 'Privacy policy', w: 400, h: 96, size: T.text.body })
    + button(x + 669, y + 532, { style: 'No', label: 'No, thanks', w: 350 }) +
    button(x + 1047, y + 532, { style: 'Yes', label: 'I agree', w: 350 })));

screen('account_name',
  sheet('Choose a name', [1120, 620, 190], false,
    (x, y) =>
      portrait(x + 184, y + 280, 124, GOLD) + input(x + 371, y + 131, 690, 'profile', 'your player name', 'At least 3 letters')
      + text('Other players can see it.', x + 716, y + 346, T.text.row, C.ink) +
      text("Don't use your real name.", x + 716, y + 396, T.text.row, C.ink)
      + button(x + 270, y + 516, { style: 'No', icon: 'close', label: 'Later', w: 400 })
      + button(x + 790, y + 516, { state: 'disabled', icon: 'check', label: "That's me!", w: 540 })));

screen('account_sign_in', sheet('User Account', [1260, 706, 207], true, (x, y) =>
  row(x + 50, y + 116, 492, 400)
  + lines(['With an account, songs,', 'stars and coins are saved', 'online. You can then go on', 'playing on another device.'], x + 84, y + 260, 32,
    C.inkSoft)
  + input(x + 579, y + 137, 630, 'profile', 'E-mail', 'Enter a valid email account')
  + input(x + 579, y + 333, 630, 'lock', 'Password', 'Requires at least 6 characters')
  + button(x + 1010, y + 600, { style: 'Yes', icon: 'cloud', label: 'Sign in', w: 400 })));

screen('account_classroom',
  sheet('Who is playing?', [1160, 720, 170], false, (x, y) =>
    text('Type your name and your password.', x + 580, y + 152, T.text.row, C.inkSoft)
    + portrait(x + 190, y + 356, 124, GOLD)
    + input(x + 395, y + 197, 690, 'profile', 'username', '') + input(x + 395, y + 369, 690, 'lock', 'Password', '')
    + button(x + 320, y + 614, { style: 'CommonBlue', icon: 'plus', label: 'I am new here', w: 490 })
    + button(x + 840, y + 614, { style: 'Yes', icon: 'play', label: "Let's play", w: 490 })));

const ROLES = [['teacher', 'I am a teacher', 'CommonBlue'], ['pupil', 'I am a student', 'SongModeConcert'], ['home', 'No groups', 'Action']];
screen('account_role',
  sheet('Study groups', [1240, 860, 146], true, (x, y) =>
    text('Teachers create groups and hand out tasks.', x + 620, y + 164, T.text.body, C.inkSoft)
    + ROLES.map(([icon, label, style], i) =>
      button(x + 270 + i * 350, y + 302, { style, icon, w: 240, h: 160, iconSize: 112 }) + text(label, x + 270 + i * 350, y + 438, T.text.body, C.ink)
    ).join('') + place('ui/tick', { x: x + 1078, y: y + 364 })
    + ['Shared device', 'Hide published songs'].map((title, i) =>
      row(x + 50, y + 495 + i * 164, 1140, 150) + strong(title, x + 86, y + 549 + i * 164, T.text.row, C.ink, 'start') +
      toggle(x + 1070, y + 570 + i * 164, i)
    ).join('')));
