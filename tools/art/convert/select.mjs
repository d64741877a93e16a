// Picks a part of a tree, and lists what there is to pick.

function indexOf(nodes, name) {
  const index = nodes.findIndex(node => node.name === name);
  if (index < 0) throw new Error(`No object "${name}". There are: ${nodes.map(node => node.name).join(', ')}`);
  return index;
}

// "Dimmer,Panel..Close Button,News..": names, and runs with both their ends
function named(nodes, names) {
  return names.split(',').flatMap(run => {
    const [first, last = first] = run.split('..').map(name => name.trim());
    return nodes.slice(first ? indexOf(nodes, first) : 0, last ? indexOf(nodes, last) + 1 : undefined);
  });
}

// at: the path of the object that becomes the root, without its place. take, drop: which of the root's children stay.
export function select(tree, { at, take, drop, name }) {
  const found = (at?.split('/') ?? []).reduce(({ children = [] }, step) => children[indexOf(children, step)], tree), root = { ...found };
  if (at) {
    for (const key of ['position', 'rotation', 'only']) delete root[key];
    for (const width of ['narrow', 'wide']) root[width] = root[width]?.size && { size: root[width].size };
  }
  if (take || drop) {
    const { children = [] } = found, taken = named(children, take ?? '..'), dropped = drop ? named(children, drop) : [];
    root.children = children.filter(child => taken.includes(child) && !dropped.includes(child));
  }
  return { ...root, name: name ?? root.name };
}

const count = node => (node.children ?? []).reduce((sum, child) => sum + 1 + count(child), 0);

// the root's children, back to front
export const outline = root =>
  (root.children ?? []).map(node => {
    const what = node.sprite ?? (node.text ? JSON.stringify(node.text.text) : `${count(node)} inside`);
    return `${node.name.padEnd(28)} ${node.position.join(', ').padEnd(18)} ${what}\n`;
  }).join('');
