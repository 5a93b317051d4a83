import { expect, test } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { mergeText } from './mergeText';

test.each<[string, string, string, string, string | null]>([
  ['words of one line', 'one two three', 'one mine two three', 'one 2 three', 'one mine 2 three'],
  [
    'words of one Japanese line',
    '朝から山に登りました。昼は味噌汁です。',
    '朝から山に行きました。昼は味噌汁です。',
    '朝から山に登りました。昼は味噌汁とお茶です。',
    '朝から山に行きました。昼は味噌汁とお茶です。',
  ],
  ['a word before and one behind', 'A line.', 'A one line.', 'A line two.', 'A one line two.'],
  ['words that both have', 'A:[1][0]', 'A:[3][2][0]', 'A:[4][2][0]', 'A:[3][4][2][0]'],
  ['a word that begins like the next', 'to there', 'to a the there', 'to the there', 'to a the there'],
  ['half-typed words of each other', 'one end', 'one wri read end', 'one writes re end', 'one writes read end'],
  ['a half-typed new line', 'one\nend\n', 'one\n- mi\nend\n', 'one\n- milk\nend\n', 'one\n- milk\nend\n'],
  ['lines that only begin alike', 'one\n', 'one\n- buy milk\n', 'one\n- buy eggs\n', 'one\n- buy milk\n- buy eggs\n'],
  ['the same lines at the very end', 'one', 'one\nboth\nmine', 'one\nboth\nyours', 'one\nboth\nmine\nyours'],
  ['Windows line ends', 'a', 'a\r\nboth\r\nmine', 'a\r\nboth\r\nyours', 'a\r\nboth\r\nmine\r\nyours'],
  ['a new line before one that they deleted', 'a\nb\nc', 'a\nmine\nb\nc', 'a\nc', 'a\nmine\nc'],
  ['another line in the place of the last', 'a\nsix', 'a', 'a\ntheirs', 'a\ntheirs'],
  [
    'new tasks at one place, and a tick',
    '- [ ] eggs\n',
    '- [ ] milk\n- [x] eggs\n',
    '- [ ] tea\n- [ ] eggs\n',
    '- [ ] milk\n- [ ] tea\n- [x] eggs\n',
  ],
  [
    'a tick on a task that the other removed',
    '- [ ] eggs\n- [ ] milk\n- [ ] tea\n',
    '- [ ] eggs\n- [x] milk\n- [ ] tea\n',
    '- [x] eggs\n- [ ] tea\n',
    '- [x] eggs\n- [ ] tea\n',
  ],
  ['a word changed in two ways', 'a dog', 'a cat', 'a cow', null],
])('merges %s', (_, base, mine, theirs, merged) => {
  expect(mergeText(base, mine, theirs)).toBe(merged);
});

test('whatever two have written and deleted, no word is lost or torn', () => {
  const base = Array.from({ length: 40 }, (_, index) => `${String.fromCharCode(97 + (index % 26))}${index}`);
  for (let seed = 1; seed <= 300; seed++) {
    const random = new SeededRandom(seed);
    const edit = (mark: string) => {
      const words = base.filter(() => random.below(20) > 0);
      for (let count = random.below(4); count >= 0; count--) {
        words.splice(random.below(words.length + 1), 0, `${mark}${count}${mark}`);
      }
      return words;
    };
    const [mine, theirs] = [edit('🌱'), edit('🌲')];
    const write = (words: readonly string[]) => words.map((word) => word + (/[05]$/.test(word) ? '\n' : ' ')).join('');
    const merged = mergeText(write(base), write(mine), write(theirs));
    const expected = [...mine, ...theirs].filter(
      (word) => !base.includes(word) || (mine.includes(word) && theirs.includes(word)),
    );
    if (merged !== null)
      expect(
        expected.filter((word) => !merged.includes(word)),
        `seed ${seed}`,
      ).toEqual([]);
  }
});
