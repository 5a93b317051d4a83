import { expect, test } from 'vitest';
import { fuzzyScore } from './fuzzyScore';
import { linkParts, linkTarget } from './linkText';
import { initialsOf } from './personNames';
import { searchKey } from './searchKey';
import { chipHue, fnv1a, userHue } from './textHues';
import { readableNumber } from './writtenNumbers';

test.each([
  ['', 0x811c9dc5, 235, 32],
  ['a', 0xe40c292c, 195, 142],
  ['foobar', 0xbf9cf968, 25, 142],
])('the hash of "%s" and the hues it gives are the same everywhere', (text, hash, chip, user) => {
  expect([fnv1a(text), chipHue(text.toUpperCase()), userHue(text)]).toEqual([hash, chip, user]);
});

test.each([
  ['ines moor', 'x@hut.example', 'IM'],
  ['  Greta van der Lund ', null, 'GL'],
  ['Priya', null, 'P'],
  [' ', 'mira.oak+seeds@hut.example', 'MS'],
  ['🌱 élan', null, '🌱É'],
  [null, undefined, '?'],
  ['...', '@', '?'],
])('the initials of %s, %s are %s', (name, email, initials) => {
  expect(initialsOf(name, email)).toBe(initials);
});

test.each([
  [' [[Soil notes#Clay|the heavy bed]] ', 'Soil notes'],
  ['Soil notes | heavy', 'Soil notes'],
  ['Soil notes#a|b', 'Soil notes'],
  ['[[Soil notes]] and more', '[[Soil notes]] and more'],
  ['[[#Clay]]', ''],
])('"%s" links to "%s"', (text, target) => {
  expect(linkTarget(text)).toBe(target);
});

test.each([
  ['Plan', 'Plan', null, null],
  ['a/Plan#Goals|the plan', 'a/Plan', 'Goals', 'the plan'],
  ['#Goals', '', 'Goals', null],
  ['Plan#', 'Plan', '', null],
  ['Plan#One#Two', 'Plan', 'One#Two', null],
  ['Plan|a|b #c', 'Plan', null, 'a|b #c'],
  ['Plan|', 'Plan', null, ''],
])('the link [[%s]] names %j, there %j, and is called %j', (inner, file, anchor, label) => {
  expect(linkParts(inner)).toMatchObject({ file, anchor, label });
});

test.each([
  ['istanbul', 'İstanbul', true],
  ['ISPARTA', 'ısparta', true],
  ['creme brulee', 'Crème brûlée', true],
  ['Ärger', 'a\u0308rger', true],
  ['قهوه', 'قَهوه', true],
  ['दाल', 'दिल', false],
  ['パン', 'バンド', false],
])('whoever looks for "%s" finds "%s": %s', (typed, text, isFound) => {
  expect(searchKey(text).includes(searchKey(typed))).toBe(isFound);
  expect(fuzzyScore(typed, text) !== null).toBe(isFound);
});

test.each([
  [0.1 + 0.2, 0.3],
  [0.001 + 0.003, 0.004],
  [1_234_567_890.12, 1_234_567_890.12],
  [56 / 3, 18.67],
  [-1 / 600, -0.00167],
])('the summary %d is shown as %d', (computed, shown) => {
  expect(readableNumber(computed)).toBe(shown);
});
