import { expect, test } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { diffLines } from './lineDiff';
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
  ['so the end', 'so then the end', 'then '],
  ['- b\n', '- a\n- b\n', '- a\n'],
  ['hat', 'hat cat', ' cat'],
  ['🌱', '🌲🌱', '🌲'],
])('an insertion into "%s" is placed between words', (before, after, insert) => {
  const changes = shiftToWordBoundaries(before, diffLines(before, after));
  expect([changes[0]?.insert, apply(before, changes)]).toEqual([insert, after]);
});
