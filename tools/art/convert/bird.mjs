// The bird with every part and joint that a clip moves, and its clips as the game's animator reads them.
import { HAT, LOOK, REST, SAD_SLANT, words } from '../bird/bird.mjs';
import { CLIPS, SPIN_HEIGHT } from '../bird/moves.mjs';
import { rounded } from './print.mjs';

const UNIT = 100;
// The game turns Facing about y. Clips only move it sideways, so that a shuffle keeps its way when the bird turns round.
const JOINTS = { facing: 'Facing', bird: 'Facing/Pose', spin: 'Facing/Pose/Spin' };
const pathOf = part => JOINTS[part] ?? `${JOINTS.spin}/${words(part)}`;
const STATES = { hop: { next: 'landing' }, landing: { next: 'idle', fade: 0 }, walking: { when: ['Walking', 'Map_Walk'] }, flying: { when: 'Flying' },
  back_flip: { when: 'Back_Flip', next: 'idle' } };

export function birdTree() {
  const eye = [{ name: 'Pupil', position: [LOOK.usual[0], -LOOK.usual[1]], sprite: 'bird/pupil' }, { name: 'Lid', sprite: undefined }];
  const parts = Object.entries(REST).map(([name, { part, x, y, turn, sx = 1, sy = 1 }]) => ({ name: words(name), position: [x, -y - SPIN_HEIGHT],
    rotation: turn && -turn, scale: [sx, sy], sprite: `bird/${part}`, unseen: name === 'farWing', children: part === 'eye' ? eye : undefined })
  );
  const hat = { name: 'Hat', position: [HAT.x, -HAT.y - SPIN_HEIGHT], rotation: -HAT.turn, sprite: undefined };
  const spin = { name: 'Spin', position: [0, SPIN_HEIGHT], children: [...parts, hat] };
  return { name: 'Bird', children: [{ name: 'Facing', children: [{ name: 'Pose', children: [spin] }] }] };
}

export function birdAnimation() {
  const { blink, side_shuffle: shuffle, ...others } = CLIPS;
  const clips = Object.fromEntries(Object.entries(others).map(([name, data]) => [name, { ...STATES[name], ...clip(data) }]));
  return { start: 'idle', blink: { clip: 'blink', every: [2, 5] }, clips: { ...clips, ...shuffles(shuffle), blink: clip({ ...blink, parts: {} }) } };
}

function shuffles(data) {
  const right = clip(data), { x, ...pose } = right.parts[JOINTS.bird];
  return {
    side_shuffle_right: { when: 'Side_Shuffle_Walk_Right', next: 'idle', ...right,
      parts: { [JOINTS.facing]: { x }, ...right.parts, [JOINTS.bird]: pose } },
    side_shuffle_left: { like: 'side_shuffle_right', when: 'Side_Shuffle_Walk_Left', next: 'idle',
      events: right.events.map(([time, event]) => [time, event.replace('Right', 'Left')]),
      parts: { [JOINTS.facing]: { x: x.map(([time, value, ...easing]) => [time, -value + 0, ...easing]) } } },
  };
}

function clip({ ms, loop, events, lids, parts: tracks }) {
  const parts = Object.fromEntries(Object.entries(tracks).map(([part, track]) => [pathOf(part), curves(track)]));
  if (tracks.farWing) parts[pathOf('farWing')].visible = [[0, true]];
  if (tracks.crest && lids?.[0][1] !== 'sad') parts[pathOf('hat')] = { angle: curve(tracks.crest, 3, -.5) };
  return { length: ms / 1000, loop, events: events?.map(([at, event]) => [at / 1000, event]), parts: { ...parts, ...lids && eyes(lids) } };
}

function curves(track) {
  return { x: curve(track, 1, 1 / UNIT), y: curve(track, 2, -1 / UNIT), angle: curve(track, 3, -1), scaleX: curve(track, 4, 1, 1),
    scaleY: curve(track, 5, 1, 1) };
}

// one column of a track; nothing where it never leaves the rest
function curve(track, column, factor, rest = 0) {
  if (track.every(key => key[column] === rest)) return undefined;
  return track.map((key, i) => [key[0] / 1000, rounded(key[column] * factor, 3), ...(i ? [key[6] ?? 'both'] : [])]);
}

function eyes(lids) {
  const has = wanted => lids.some(([, lid]) => lid === wanted), parts = {};
  for (const [eye, side] of [['leftEye', -1], ['rightEye', 1]]) {
    const lid = parts[`${pathOf(eye)}/Lid`] = { sprite: lids.map(([ms, lid]) => [ms / 1000, lid === 'open' ? null : `bird/lid_${lid}`]) };
    if (has('squeeze') && side > 0) lid.scaleX = lids.map(([ms, lid], i) => [ms / 1000, lid === 'squeeze' ? -1 : 1, ...(i ? ['step'] : [])]);
    if (!has('sad')) continue;
    lid.angle = -side * SAD_SLANT;
    parts[`${pathOf(eye)}/Pupil`] = { x: (LOOK.sad[0] - LOOK.usual[0]) / UNIT, y: (LOOK.usual[1] - LOOK.sad[1]) / UNIT };
  }
  return parts;
}
