// Which sprites share atlas pages. The game loads a page when it first draws from it, so what is seen together lies together.
import fs from 'node:fs';
import { filesIn } from './files.mjs';

const WORLDS = /_(universal|classical|pop|rock|electronic)(_|$)/;

// { scenes, others }: for each file's name the texts in it. A file that isn't sound JSON is for the game to complain about.
export function readContent(folder) {
  const read = kind =>
    filesIn(`${folder}/${kind}`).filter(file => file.endsWith('.json')).map(file => {
      const texts = fs.readFileSync(`${folder}/${kind}/${file}`, 'utf8').match(/"(?:[^"\\\n]|\\.)*"/g) ?? [];
      return [file.slice(0, -'.json'.length), [...new Set(texts)].map(text => text.slice(1, -1))];
    });
  return { scenes: read('scenes'), others: ['templates', 'animations', 'effects'].flatMap(read) };
}

// { set: [sprite name] }, each sprite in exactly one:
// - that of the one scene that names it, itself or through its templates, animations and effects;
// - "shared", if several scenes do, or only a file that no scene names;
// - a spare set of its family and world, if nothing names it: code may still ask for it.
// The first content folder is served first, so that scenes of tests never change the game's sets.
export function setsOf(names, folders) {
  const setOf = new Map(), others = [];
  for (const folder of folders) {
    others.push(...folder.others);
    const claims = new Map();
    for (const [scene, texts] of folder.scenes) {
      for (const text of reached(texts, others)) claims.set(text, claims.has(text) ? 'shared' : scene.replaceAll('/', '_'));
    }
    for (const text of folder.others.flatMap(([, texts]) => texts)) if (!claims.has(text)) claims.set(text, 'shared');
    for (const [text, set] of claims) if (!setOf.has(text)) setOf.set(text, set);
  }
  const sets = {};
  for (const name of names) (sets[setOf.get(name) ?? spareSet(name)] ??= []).push(name);
  return sets;
}

function reached(texts, files) {
  const all = new Set(texts);
  for (const text of all) for (const [name, more] of files) if (name === text) more.forEach(other => all.add(other));
  return all;
}

const spareSet = name => ['spare', name.split('/')[0], name.match(WORLDS)?.[1]].filter(Boolean).join('_');
