// The shop's main page: instruments, hats and coins.
import { screen } from '../kit/compose.mjs';
import { C } from '../kit/palette.mjs';
import { CARD, categoryCard, pageCard } from '../ui/cards.mjs';
import { shelf } from '../ui/pages.mjs';

const INSTRUMENTS = [['Guitar_Rock', 10, -100, 290, 10], ['Drum_Pop', 0, 100, 280]];
const HATS = [['bird/hat_wizard', -10, -70, .8, -8], ['bird/hat_crown', 50, 80, .8, 10], ['bird/hat_pirate', -20, 240, .8, -5]];
const COINS = [[-90, 70], [0, 78], [90, 70], [-46, -8], [46, -8], [0, -86]].map(([x, y]) => ['ui/coin', x, y, 1.7]);
screen('shop_main', w =>
  shelf(w, 'Shop', [
    (x, y) => categoryCard(x, y, INSTRUMENTS, { name: 'Instruments', colour: C.green71 }),
    (x, y) => pageCard(x, y, HATS, { name: 'Hats', colour: C.plum67 }),
    (x, y) => pageCard(x, y, COINS, { name: 'Coins', colour: C.orange79 }),
  ], CARD));
