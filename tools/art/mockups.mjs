// node mockups.mjs [word] [--width=2400]: draws the screen of that name, or all whose names hold the word, into build/mockups/.
import { parseArgs } from 'node:util';
import { find, hashOfSources, isStamped, pictureOf } from './tools/screen_files.mjs';
import { share } from './tools/share.mjs';

const { values: { width }, positionals: [word] } = parseArgs({ allowPositionals: true, options: { width: { type: 'string', default: '1920' } } });
const screens = find(word), sources = hashOfSources();
const stale = screens.filter(screen => !isStamped(pictureOf(screen, +width), 'sources', sources));
await share(new URL('tools/screens.mjs', import.meta.url), stale, { width: +width, sources });
console.log(screens.map(screen => pictureOf(screen, +width)).join('\n'));
