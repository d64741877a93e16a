// node mockups.mjs [word] [--width=2400]: draws the screen of that name, or all whose names hold the word, into build/mockups/.
import { parseArgs } from 'node:util';
import { find } from './tools/screens.mjs';
import { share } from './tools/share.mjs';

const { values: { width }, positionals: [word] } = parseArgs({ allowPositionals: true, options: { width: { type: 'string', default: '1920' } } });
console.log((await share(new URL('tools/screens.mjs', import.meta.url), find(word), { width: +width })).join('\n'));
