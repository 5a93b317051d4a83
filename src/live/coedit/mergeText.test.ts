import { expect, test } from 'vitest';
import * as Y from 'yjs';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { withChanges } from '../../shared/text/textChanges';
import { mergeText, mergeWithoutRoom } from './mergeText';

/** Each piece typed by somebody else. Those with "~" in front were deleted again. */
function typed(...pieces: readonly string[]): Y.Text {
  const doc = new Y.Doc({ gc: false });
  const text = doc.getText('md');
  for (const piece of pieces) {
    doc.clientID++;
    const at = text.length;
    text.insert(at, piece.replace(/^~/, ''));
    if (piece.startsWith('~')) text.delete(at, piece.length - 1);
  }
  return text;
}

test.each<[string, string[], string | null, string, string | null]>([
  [
    'that others have typed on from',
    ['A:', '[13]', '[12]', '[11]', '[10]', '[2]'],
    'A:[2]',
    'A:[12][11][2]',
    'A:[13][12][11][10][2]',
  ],
  ['with a new word at the same place', ['A:', '[13]', '\n'], 'A:\n', 'A:[14]\n', 'A:[13][14]\n'],
  ['saved in the middle of a word', ['one ', 'hello world', '\n'], 'one \n', 'one hello wor\n', 'one hello world\n'],
  ['with only the end of what was typed', ['A:', '[5][6]', '\n'], 'A:\n', 'A:[6]\n', 'A:[5][6]\n'],
  ['with a word that was undone', ['A:', '~[5]', '[4]', '\n'], 'A:[4]\n', 'A:[5][4][3]\n', 'A:[4][3]\n'],
  ['with a word like one that was undone', ['A:', '~[1]', '[11]', '\n'], 'A:[11]\n', 'A:[15][11]\n', 'A:[15][11]\n'],
  ['with a word less', ['one two three\n', 'new\n'], 'one two three\n', 'one three\n', 'one three\nnew\n'],
  [
    'with a longer word',
    ['one walk', ' more', ' end\n'],
    'one walk end\n',
    'one walking end\n',
    'one walking more end\n',
  ],
  ['with two edits in a line', ['A', ' one', ' line.'], 'A line.', 'A two line three.', 'A one two line three.'],
  ['with an emoji that begins like another', ['A:', '🌱', '\n'], 'A:\n', 'A:🌲\n', 'A:🌱🌲\n'],
  ['with words that end like an undone one', ['B:', '~[7]', '[17]', '\n'], 'B:[7]\n', 'B:[20][17]\n', 'B:[20][17]\n'],
  ['without a word that has moved', ['A:', '[12]', '~[9]', '[11]', '\n'], 'A:[11][9]\n', 'A:[9]\n', 'A:[12][11]\n'],
  [
    'with a new word before one that was deleted',
    ['A:', '[9]', '~[4]', '[7]', '[3]', '\n'],
    'A:[4][3]\n',
    'A:[7][4][3]\n',
    'A:[9][7][3]\n',
  ],
  [
    'with new words around one that was deleted',
    ['A:', '[22]', '[21]', '~[18]', '[17]', '[13]', '\n'],
    'A:[18][13]\n',
    'A:[21][17][13]\n',
    'A:[22][21][17][13]\n',
  ],
  [
    'with a new word before one that stands behind a deleted one there',
    ['A:', '~[1]', '[10]', '[9]', '~[8]', '[11]', '[7]', '\n'],
    'A:[11][8][7]\n',
    'A:[12][11][8][7]\n',
    'A:[12][10][9][11][7]\n',
  ],
  [
    'with other ticks',
    ['- [', '~ ', 'x', '] a\n- [ ] b\n- [', '~ ', 'x', '] c\n'],
    '- [ ] a\n- [ ] b\n- [ ] c\n',
    '- [ ] a [1]\n- [x] b\n- [x] c\n',
    '- [x] a [1]\n- [x] b\n- [x] c\n',
  ],
  ['that nobody knows', ['one\n', 'two\n'], null, 'one\nthree\n', 'one\nthree\ntwo\n'],
  ['with another word for the same', ['one ', '~two', 'TWO'], 'one two', 'one zwei', null],
])('a file %s', (_, pieces, base, theirs, merged) => {
  const text = typed(...pieces);
  const changes = mergeText(text, base === null ? null : { text: base, isKnown: true }, theirs);
  expect(changes && withChanges(text.toString(), changes)).toBe(merged);
});

test('a word that was deleted long ago and is written again comes back', () => {
  const text = typed('- bread\n', '~- milk\n', '- tea\n');
  const [base, theirs] = ['- bread\n- tea\n', '- bread\n- milk\n- tea\n'];
  const changes = mergeText(text, { text: base, isKnown: true }, theirs, () => false) ?? [];
  expect(withChanges(text.toString(), changes)).toBe(theirs);
});

test.each([
  ['a word that begins like the next', 'to there', 'to a the there', 'to the there', 'to a the there'],
  ['words that each has gone on with', 'one end', 'one wri read end', 'one writes re end', 'one writes read end'],
  ['a half-typed new line', 'one\nend\n', 'one\n- mi\nend\n', 'one\n- milk\nend\n', 'one\n- milk\nend\n'],
  ['the same lines at the very end', 'one', 'one\nboth\nmine', 'one\nboth\nyours', 'one\nboth\nmine\nyours'],
  ['lines that only begin alike', 'one\n', 'one\n- buy milk\n', 'one\n- buy eggs\n', 'one\n- buy milk\n- buy eggs\n'],
  ['Windows line ends', 'a', 'a\r\nboth\r\nmine', 'a\r\nboth\r\nyours', 'a\r\nboth\r\nmine\r\nyours'],
  ['the rest of a line', 'a.', 'a\nboth\nmine.', 'a\nboth\nyours.', 'a\nboth\nmine\nyours.'],
  ['new words around a deletion that both know', 'A:[1][0]', 'A:[3][2][0]', 'A:[4][2][0]', 'A:[3][4][2][0]'],
  [
    'another word in a line that I wrote in, too',
    'one two three',
    'one mine two three',
    'one 2 three',
    'one mine 2 three',
  ],
  ['a new line next to one that they deleted', 'a\nb\nc', 'a\nb\nmine\nc', 'a\nc', 'a\nmine\nc'],
  ['a new line before one that they deleted', 'a\nb\nc', 'a\nmine\nb\nc', 'a\nc', 'a\nmine\nc'],
  ['a word that ends as the one in whose place it stands began', 'a\nsix', 'a', 'a\ntheirs', 'a\ntheirs'],
  ['a new word next to one that only they deleted', 'A:[1][0]', 'A:[3][2][1][0]', 'A:[2][0]', 'A:[3][2][0]'],
  [
    'new tasks at the same place',
    '- [ ] eggs\n',
    '- [ ] milk\n- [x] eggs\n',
    '- [ ] tea\n- [ ] eggs\n',
    '- [ ] milk\n- [ ] tea\n- [x] eggs\n',
  ],
  [
    'a tick on a task that they removed',
    '- [ ] eggs\n- [ ] milk\n- [ ] tea\n',
    '- [ ] eggs\n- [x] milk\n- [ ] tea\n',
    '- [x] eggs\n- [ ] tea\n',
    '- [x] eggs\n- [ ] tea\n',
  ],
  [
    'a tick on a task that I removed',
    '- [ ] eggs\n- [ ] milk\n- [ ] tea\n',
    '- [ ] eggs\n- [ ] tea\n',
    '- [ ] eggs\n- [x] milk\n- [ ] tea\n',
    '- [ ] eggs\n- [ ] tea\n',
  ],
  [
    'a ticked task that they moved to the end',
    '- [ ] eggs\n- [ ] milk\n- [ ] tea\n',
    '- [ ] eggs\n- [ ] milk\n- [x] tea\n',
    '- [ ] milk\n- [ ] tea\n- [x] eggs\n',
    '- [ ] milk\n- [x] tea\n- [x] eggs\n',
  ],
  [
    'another task in the place of one that I removed',
    '- [ ] eggs\n- [ ] milk\n- [ ] tea\n',
    '- [ ] eggs\n- [ ] tea\n',
    '- [ ] eggs\n- [ ] ham\n- [ ] tea\n',
    '- [ ] eggs\n- [ ] ham\n- [ ] tea\n',
  ],
  ['a word changed in two ways', 'a dog', 'a cat', 'a cow', null],
  ['a word that I wrote in and they deleted', 'a\nbcd\ne', 'a\nbXcd\ne', 'a\ne', null],
])('merging typing that may have reached both sides: %s', (_, base, mine, theirs, merged) => {
  expect(mergeWithoutRoom(base, mine, theirs)).toBe(merged);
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
    const merged = mergeWithoutRoom(write(base), write(mine), write(theirs));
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
