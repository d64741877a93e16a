// Which sprites share atlas pages. The game loads a page when it first draws from it, so what is seen together lies together.
import fs from 'node:fs';
import { filesIn } from './files.mjs';

const WORLDS = /_(universal|classical|pop|rock|electronic)(_|$)/;
const MOST_SCENES = 2;

// { scenes, others }: for each file's name the texts in it. A file that isn't sound JSON is for the game to complain about.
export function readContent(folder) {
  const read = kind =>
    filesIn(`${folder}/${kind}`).filter(file => file.endsWith('.json')).map(file => {
      const texts = fs.readFileSync(`${folder}/${kind}/${file}`, 'utf8').match(/"(?:[^"\\\n]|\\.)*"/g) ?? [];
      return [file.slice(0, -'.json'.length), [...new Set(texts)].map(text => text.slice(1, -1))];
    });
  return { scenes: read('scenes'), others: ['templates', 'animations', 'effects'].flatMap(read) };
}

// { set: [sprite name] }, each sprite in exactly one. A set holds the sprites of one family and world that the same scenes name,
// themselves or through their templates, animations and effects. Code may ask for any sprite, also one that no scene names.
// The first content folder is served first, so that scenes of tests never change the game's sets.
export function setsOf(names, folders) {
  const placeOf = new Map(), others = [];
  for (const folder of folders) {
    others.push(...folder.others);
    const scenesOf = new Map(folder.others.flatMap(([, texts]) => texts).map(text => [text, new Set()]));
    for (const [scene, texts] of folder.scenes) {
      for (const text of reached(texts, others)) scenesOf.set(text, (scenesOf.get(text) ?? new Set()).add(scene.replace(WORLDS, '$2')));
    }
    for (const [text, scenes] of scenesOf) if (!placeOf.has(text)) placeOf.set(text, placeFor([...scenes]));
  }
  const sets = {};
  for (const name of names) {
    const set = [placeOf.get(name) ?? 'spare', name.split('/')[0], name.match(WORLDS)?.[1]].filter(Boolean).join('_');
    (sets[set] ??= []).push(name);
  }
  return sets;
}

// The five maps count as one scene. What many scenes name lies together whichever they are, so a new one seldom moves it.
const placeFor = scenes => (scenes.length > MOST_SCENES ? 'shared' : scenes.join('+').replaceAll('/', '_') || 'placed');

// "musicians/*", also in a remark, stands for all of a folder: for templates that code chooses from.
function reached(texts, files) {
  const all = new Set(texts), means = (text, name) => name === text || (text.endsWith('/*') && name.startsWith(text.slice(0, -1)));
  for (const text of all) for (const [name, more] of files) if (means(text, name)) more.forEach(other => all.add(other));
  return all;
}
