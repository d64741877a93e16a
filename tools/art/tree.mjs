// Writes what is put together here as a tree of objects, ready for a scene file:
//   node tree.mjs hub                                                   a screen, around its middle
//   node tree.mjs band/musicians musician Drum_Pop '{"pose":"play1"}'   whatever a function of a family answers with
import { objects } from './kit/compose.mjs';
import { find, load } from './tools/screens.mjs';
import { screenTree, tree } from './tools/tree.mjs';

const [what, rig, ...settings] = process.argv.slice(2);
const value = words => {
  try {
    return JSON.parse(words);
  } catch {
    return words; // a name needs no quotation marks
  }
};
// numbers side by side
const print = tree =>
  console.log(JSON.stringify(tree, null, 1).replace(/\[[^[\]{}]*\]/g, list => list.replace(/\s+/g, ' ').replace(/\[ | \]/g, end => end.trim())));

if (rig) {
  const family = await import(`./${what}.mjs`);
  print(tree(rig, objects(family[rig](...settings.map(value)))));
} else {
  const screen = find().find(([name]) => name === what);
  if (!screen) throw new Error(`No screen "${what}". There are: ${find().map(([name]) => name).join(', ')}`);
  print(screenTree(what, await load(screen), objects));
}
