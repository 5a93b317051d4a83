import { expect, test } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { diffLines } from './lineDiff';
import { rebaseChanges } from './rebaseChanges';
import { singleSpanChange, type TextChange } from './textChanges';
import { shiftToWordBoundaries } from './wordBoundaries';

function apply(text: string, changes: readonly TextChange[]): string {
  return changes.reduceRight((result, { from, to, insert }) => result.slice(0, from) + insert + result.slice(to), text);
}

test.each([
  ['equal texts', 'a\nb', 'a\nb', []],
  ['the start counts first', 'aaa', 'aa', [{ from: 2, to: 3, insert: '' }]],
  ['an emoji stays whole', 'a🌱', 'a🌲', [{ from: 1, to: 3, insert: '🌲' }]],
  ['only the last line break', 'a', 'a\n', [{ from: 1, to: 1, insert: '\n' }]],
  [
    'two lines apart',
    '1\n2\n3\n4\n5\n',
    '1\nb\n3\n4\ne\n',
    [
      { from: 2, to: 3, insert: 'b' },
      { from: 8, to: 9, insert: 'e' },
    ],
  ],
  ['two lines in a row', '1\n2\n3\n4', '1\nb\nc\n4', [{ from: 2, to: 5, insert: 'b\nc' }]],
  ['Windows line ends', 'a\r\nb\r\n', 'a\r\nc\r\n', [{ from: 3, to: 4, insert: 'c' }]],
])('differences: %s', (_, before, after, changes) => {
  expect(diffLines(before, after)).toEqual(changes);
});

test('texts that differ in more than 2000 lines give one change', () => {
  const lines = (word: string) => Array.from({ length: 1001 }, (_, line) => `${word}${line}\n`).join('');
  const before = `start\n${lines('a')}end`;
  const after = `start\n${lines('b')}end`;
  expect(diffLines(before, after)).toEqual([singleSpanChange(before, after)]);
});

test('any two texts: the differences turn one into the other, in order and without half characters', () => {
  for (let seed = 1; seed <= 2000; seed += 1) {
    const random = new SeededRandom(seed);
    const write = () =>
      Array.from({ length: random.below(30) }, () =>
        random.pick(['a', 'b', '\n', 'a\n', '\r\n', '🌱', '🌲', '\u{103331}']),
      ).join('');
    const before = write();
    const after = random.below(2) ? write() : before.slice(0, random.below(9)).toWellFormed() + before;
    const changes = diffLines(before, after);
    expect(apply(before, changes), `seed ${seed}`).toBe(after);
    expect(
      changes.every(({ insert }) => insert.isWellFormed()),
      `seed ${seed}`,
    ).toBe(true);
    expect(
      changes.every(({ from, to }, index) => from <= to && from > (changes[index - 1]?.to ?? -1)),
      `seed ${seed}`,
    ).toBe(true);
  }
});

test.each([
  ['different lines', 'a\nb\nc', 'x\nb\nc', 'a\nb\nz', 'x\nb\nz'],
  ['different letters of one line', 'abc', 'xbc', 'abz', 'xbz'],
  ['the same change on both sides', 'a\nb', 'a\nbcd', 'a\nbcd', 'a\nbcd'],
  ['additions at one place: mine first', 'a\n', 'a\nmine\n', 'a\ntheirs\n', 'a\nmine\ntheirs\n'],
  ['theirs before a word that I replaced', 'a dog', 'a cat', 'a big dog', 'a big cat'],
  ['one word changed in two ways', 'a dog', 'a cat', 'a cow', null],
  ['a line that I wrote in and they deleted', 'a\nbcd\ne', 'a\nbXcd\ne', 'a\ne', null],
  ['nothing new', 'a', 'a', 'a', 'a'],
])('merging %s', (_, base, mine, theirs, merged) => {
  const changes = rebaseChanges(base, mine, theirs);
  expect(changes && apply(mine, changes)).toBe(merged);
});

test.each([
  ['so the end', 'so then the end', 'then '],
  ['- b\n', '- a\n- b\n', '- a\n'],
  ['hat', 'hat cat', ' cat'],
  ['🌱', '🌲🌱', '🌲'],
])('an insertion into "%s" is placed between words', (before, after, insert) => {
  const changes = shiftToWordBoundaries(before, diffLines(before, after));
  expect([changes[0]?.insert, apply(before, changes)]).toEqual([insert, after]);
});

test('merging keeps the words of both sides, and what neither deleted', () => {
  let merges = 0;
  for (let seed = 1; seed <= 3000; seed += 1) {
    const random = new SeededRandom(seed);
    const lineEnd = random.pick(['\n', '\r\n']);
    const base = Array.from({ length: 40 }, (_, index) => `${String.fromCharCode(97 + (index % 26))}${index}`);
    /** Some words written and some deleted; a word of a side begins and ends like no other. */
    const edit = (mark: string) => {
      const words = base.filter(() => random.below(20) > 0);
      for (let count = random.below(4); count >= 0; count -= 1) {
        words.splice(random.below(words.length + 1), 0, `${mark}${count}${mark}`);
      }
      return words;
    };
    const mine = edit('🌱');
    const theirs = edit('🌲');
    const write = (words: readonly string[]) =>
      words.map((word) => `${word}${/[05]$/.test(word) ? lineEnd : ' '}`).join('');
    const changes = rebaseChanges(write(base), write(mine), write(theirs));
    if (!changes) continue;
    merges += 1;
    const merged = apply(write(mine), changes)
      .split(/\s+/)
      .filter((word) => word !== '');
    const expected = [
      ...mine.filter((word) => !base.includes(word) || theirs.includes(word)),
      ...theirs.filter((word) => !base.includes(word)),
    ];
    expect(merged.toSorted(), `seed ${seed}`).toEqual(expected.toSorted());
  }
  expect(merges).toBeGreaterThan(500);
});
