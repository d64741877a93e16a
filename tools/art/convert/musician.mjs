// A musician as a template, and its clips: each is what differs between two of its poses.
import { CLIPS, INSTRUMENTS, MOOD, musician } from '../band/musicians.mjs';
import { objects } from '../kit/compose.mjs';
import { tree } from '../tools/tree.mjs';
import { rounded } from './print.mjs';

const AWAKE = '@look/paints/white', MUTED = '@look/paints/mauve81', LAG = .04, BLINK = .1; // ears and tail follow so many seconds later
const [BREATH, STRIKE, BACK, FALL_ASLEEP] = [CLIPS.idle, CLIPS.strike, CLIPS.back, CLIPS.rest].map(ms => ms / 1000);
const WAVE = [0, .3, 1.5, 1.9], RAISED = -120, SWING = 12; // seconds; degrees
const DRESSED = { world: 'pop', glasses: 'pop', wings: 'pop' }; // of any world: only the places count

// What the game fills: the lids of half-closed eyes by a clip, the outfit by NpcAccessories.
export function musicianTree(instrument, pose = 'idle') {
  if (!INSTRUMENTS[instrument]) throw new Error(`No character "${instrument}". There are: bird, ${Object.keys(INSTRUMENTS).join(', ')}`);
  function emptied(node) {
    if (node.sprite === 'band/lid_half') return { ...node, name: 'Lid', sprite: undefined };
    const [, slot] = node.sprite?.match(/^band\/(hair|cuff|glasses|wing)(_|$)/) ?? [];
    if (slot) return { ...node, name: node.name.replace(' Pop', ''), sprite: undefined, tint: undefined, unseen: true };
    return { ...node, children: node.children?.map(emptied) };
  }
  return emptied(tree(instrument, objects(musician(instrument, { ...DRESSED, pose, eye: 'half' }))));
}

const byPath = (node, path = '') => (node.children ?? []).flatMap(child => [[path + child.name, child], ...byPath(child, `${path}${child.name}/`)]);

export function musicianAnimation(instrument) {
  const nodes = byPath(musicianTree(instrument));
  // keys(path, node, index) answers with a part's curves
  const parts = keys =>
    Object.fromEntries(nodes.map(([path, node], i) => [path, keys(path, node, i)]).filter(([, curves]) => Object.keys(curves).length));
  const lids = (path, ...sprite) => (path.endsWith('/Lid') ? { sprite } : {});

  // way(rest, posed, path) answers with the keys from one value to the other
  function towards(pose, way, more) {
    const posed = byPath(musicianTree(instrument, pose));
    return parts((path, node, i) => {
      const { rotation = 0, scale = [1, 1] } = posed[i][1];
      const angle = rounded(rotation - (node.rotation ?? 0), 2), height = rounded(scale[1] / (node.scale?.[1] ?? 1), 3);
      return { ...angle && { angle: way(0, angle, path) }, ...height !== 1 && { scaleY: way(1, height, path) }, ...more(path, node) };
    });
  }
  function strike(rest, posed, path) {
    const start = /Ear|Tail/.test(path) ? LAG : 0;
    return [[start, rest], [rounded(start + STRIKE, 3), posed, 'out'], [STRIKE + BACK, rest, 'both']];
  }
  const beat = (pose, when) => ({ when, length: STRIKE + BACK, next: 'idle', fade: .03,
    parts: towards(pose, strike, path => (MOOD[pose].eye === 'open' ? {} : lids(path, [0, `band/lid_${MOOD[pose].eye}`], [BACK, null]))) });
  const asleep = (path, node) => ({ ...lids(path, [0, 'band/lid_half'], [FALL_ASLEEP / 2, 'band/lid_closed']),
    ...'sprite' in node && { color: [[0, AWAKE], [FALL_ASLEEP, MUTED]] } });

  return { start: 'idle', blink: { clip: 'blink', every: [2, 5] }, parameters: ['isPlaying'], clips: {
    asleep: { when: 'isDisabled', length: FALL_ASLEEP, parts: towards('rest', (rest, posed) => [[0, rest], [FALL_ASLEEP, posed, 'both']], asleep) },
    play1: beat('play1', 'isPlay_1'),
    play2: beat('play2', 'isPlay_2'),
    idle: { when: 'isRest', length: BREATH, loop: true, parts: parts(breathing) },
    wave: { length: WAVE[3], next: 'idle', parts: parts(greeting) },
    blink: { length: BLINK, parts: parts(path => lids(path, [0, 'band/lid_closed'], [BLINK, null])) },
  } };
}

function breathing(path) {
  const wave = (from, to) => [[0, from], [BREATH / 2, to, 'both'], [BREATH, from, 'both']];
  if (path === 'Player' || path === 'Arms') return { scaleY: wave(1, .98) };
  return path === 'Player/Head' ? { angle: wave(-2, 2) } : {};
}

// In a pop-up: the left arm goes up, and its hand to and fro.
function greeting(path, { rotation = 0, scale = [1, 1] }) {
  const [, up, down, end] = WAVE, held = value => [[up, value, 'out'], [down, value], [end, 0, 'both']];
  if (path === 'Player/Head') return { angle: [[0, 0], ...held(4)] };
  if (!path.endsWith('/Left Arm')) return {};
  const raised = rounded(RAISED - rotation, 2), length = rounded(1 / scale[1], 2);
  const swings = Array.from({ length: 6 }, (_, i) => [rounded(up + .1 + i * .2, 1), raised + (i % 2 ? SWING : -SWING), 'both']);
  return { angle: [[0, 0], [up, raised, 'out'], ...swings, [down, raised, 'both'], [end, 0, 'both']],
    ...length !== 1 && { scaleY: [[0, 1], [up, length, 'out'], [down, length], [end, 1, 'both']] } };
}
