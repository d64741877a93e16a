// The tree of whatever a command line names: a screen, or a family's function with its arguments.
import { objects } from '../kit/compose.mjs';
import { find, load } from './screens.mjs';
import { screenTree, tree } from './tree.mjs';

export function argument(words) {
  try {
    return JSON.parse(words);
  } catch {
    return words; // a name needs no quotation marks
  }
}

export async function treeOf([what, composer, ...settings]) {
  if (composer) {
    const family = await import(`../${what}.mjs`);
    if (typeof family[composer] !== 'function') {
      throw new Error(`${what} has no function "${composer}". There are: ${Object.keys(family).join(', ')}`);
    }
    const composed = family[composer](...settings.map(argument));
    return tree(composer, objects(composed.picture ?? composed));
  }
  const screen = find().find(([name]) => name === what);
  if (!screen) throw new Error(`No screen "${what}". There are: ${find().map(([name]) => name).join(', ')}`);
  return screenTree(what, await load(screen), objects);
}
