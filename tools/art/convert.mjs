// Turns what is put together here into scenes, templates and animations, once: from then on the files in content/ are the truth.
import fs from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { birdAnimation, birdTree } from './convert/bird.mjs';
import { asInterface } from './convert/interface.mjs';
import { musicianAnimation, musicianTree } from './convert/musician.mjs';
import { print } from './convert/print.mjs';
import { outline, select } from './convert/select.mjs';
import { asWorld } from './convert/world.mjs';
import { treeOf } from './tools/source.mjs';

const USAGE = `node convert.mjs list|tree|world|interface SCREEN                 [--at=PATH] [--take=NAMES] [--drop=NAMES] [--name=NAME] [--unit=144]
node convert.mjs list|tree|world|interface FAMILY/FILE FUNCTION [ARGUMENT…]   the same options
node convert.mjs character FOLDER bird | INSTRUMENT                           [--name=NAME]`;

const text = { type: 'string' }, options = { at: text, take: text, drop: text, name: text, unit: text };
const FORMS = {
  list: outline,
  tree: print,
  world: (tree, { unit = 100 }) => print(asWorld(tree, +unit)),
  interface: tree => print(asInterface(tree)),
};

// A template and its animation. What is there already may have been edited by hand, and stays.
function writeCharacter([folder, who], { name = who === 'bird' ? who : `musicians/${who.toLowerCase()}` }) {
  const [tree, animation, components] = who === 'bird'
    ? [birdTree(), birdAnimation(), {}]
    : [musicianTree(who), musicianAnimation(who), { BeatAnimationController: {} }];
  const { children, ...root } = asWorld(tree, 100);
  const files = { templates: { ...root, Animator: { animation: name }, ...components, children }, animations: animation };
  for (const [kind, content] of Object.entries(files)) {
    const file = path.join(folder, kind, name + '.json');
    fs.mkdirSync(path.dirname(file), { recursive: true });
    fs.writeFileSync(file, print(content), { flag: 'wx' });
    console.log(file);
  }
}

try {
  const { values, positionals: [form, ...words] } = parseArgs({ allowPositionals: true, options });
  if (form === 'character' && words.length >= 2) writeCharacter(words, values);
  else if (form in FORMS && words.length) process.stdout.write(FORMS[form](select(await treeOf(words), values), values));
  else throw new Error(USAGE);
} catch (error) {
  console.error(error.constructor === Error ? error.message : error);
  process.exitCode = 1;
}
