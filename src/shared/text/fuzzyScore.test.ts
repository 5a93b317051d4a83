/*
 * Pins exact scores and matched parts for single texts, then the order in which the best of
 * several come out. The scores are fixed numbers, so a change to any weight in the scoring shows
 * here.
 */
import { expect, test } from 'vitest';
import { fuzzyBest, fuzzyScore, fuzzyText } from './fuzzyScore';

// "dme" lies 3 letters into the name: 3000 + 10 * 3 - 3 = 3027. "nrm" is found letter by letter:
// 24 + 17 + 11 = 52.
test.each([
  ['README', 'notes/readme', 10_060, ['readme']],
  ['read', 'notes/readme', 6040, ['read']],
  ['dme', 'notes/readme', 3027, ['dme']],
  ['notes', 'notes/readme', 2050, ['notes']],
  ['tes/r', 'notes/readme', 1249.5, ['tes/r']],
  ['nrm', 'notes/readme', 52, ['n', 'r', 'm']],
  ['nore', 'notes/readme', 80, ['no', 're']],
  ['', 'notes/readme', 0, []],
  ['istanbul', 'Trips/İstanbul', 10_080, ['İstanbul']],
  ['😀b', '😀 a b', 49, ['😀', 'b']],
  ['grö', 'Beds 😀/Gro\u0308ße', 6030, ['Gro\u0308']],
  ['gro\u0308', 'Beds/Größe', 6030, ['Grö']],
] as const)('"%s" finds "%s" with %d points', (query, text, score, matched) => {
  const match = fuzzyScore(query, text);
  expect(match?.score).toBe(score);
  expect(match?.ranges.map(([from, to]) => text.slice(from, to))).toEqual(matched);
});

test('letters in another order find nothing', () => {
  expect(fuzzyScore('emd', 'readme')).toBeNull();
});

test('the best texts come first, and of equal ones the shorter, then the earlier', () => {
  const texts = ['x bean', 'beans b', 'beans a', 'bean', 'pea', 'beans'];
  const best = (limit: number, bonus?: (index: number) => number | null) =>
    fuzzyBest(
      'bean',
      texts.map((text) => fuzzyText(text)),
      limit,
      bonus,
    ).map((index) => texts[index]);
  expect(best(9)).toEqual(['bean', 'beans', 'beans b', 'beans a', 'x bean']);
  expect(best(2)).toEqual(['bean', 'beans']);
  // Null leaves "bean" out, and "beans" at index 5 gains 25000, "beans a" at index 2 only 10000.
  expect(best(2, (index) => (index === 3 ? null : index * 5000))).toEqual(['beans', 'beans a']);
});
