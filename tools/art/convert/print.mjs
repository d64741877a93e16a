// JSON as we write it by hand: a thing on one line where it fits, children below each other.

const WIDTH = 150;
const isPlain = value => value === null || typeof value !== 'object';
const entries = object => Object.entries(object).filter(([, value]) => value !== undefined);

function inLine(value) {
  if (isPlain(value)) return JSON.stringify(value);
  if (Array.isArray(value)) return `[${value.map(inLine).join(', ')}]`;
  const fields = entries(value).map(([key, field]) => `${JSON.stringify(key)}: ${inLine(field)}`);
  return fields.length ? `{ ${fields.join(', ')} }` : '{}';
}

// taken: how much of the line is used before the value
function inLines(value, indent, taken = indent.length) {
  const short = inLine(value), inner = indent + '  ';
  if (isPlain(value) || (taken + short.length <= WIDTH && !short.includes('"children"'))) return short;
  const list = Array.isArray(value), lines = [];
  let open = false; // whether the last line takes more
  for (const [key, field] of entries(value)) {
    const label = list ? '' : `${JSON.stringify(key)}: `, text = label + inLines(field, inner, inner.length + label.length);
    const alone = text.includes('\n') || (list && !isPlain(field) && !Array.isArray(field));
    if (open && !alone && inner.length + lines.at(-1).length + text.length + 4 <= WIDTH) lines.push(`${lines.pop()}, ${text}`);
    else lines.push(text);
    open = !alone;
  }
  const body = lines.join(',\n' + inner);
  return list ? `[\n${inner}${body} ]` : `{${taken > indent.length ? '\n' + inner : ' '}${body} }`;
}

export const print = value => inLines(value, '') + '\n';

// without -0 and float dust
export const rounded = (value, digits) => (Array.isArray(value) ? value.map(v => rounded(v, digits)) : +value.toFixed(digits) + 0);
// nothing for what is as usual, so that it stays out of the file
export const unless = (value, usual) => (JSON.stringify(value) === JSON.stringify(usual) ? undefined : value);
