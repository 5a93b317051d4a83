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
  ['words that came through the room already', 'A:[0]', 'A:[3][2][1][0]', 'A:[3][1][0]', 'A:[3][2][1][0]'],
  ['a word that begins like the next', 'to there', 'to a the there', 'to the there', 'to a the there'],
  ['a half-typed word', 'one end', 'one wri end', 'one writes on end', 'one writes on end'],
  [
    'two sentences at one place',
    'End.',
    'We need the stove. End.',
    'I take the tent and we need tea. End.',
    'We need the stove. I take the tent and we need tea. End.',
  ],
  ['a new line, and more in the one before', 'one\n', 'one\nmine\n', 'one yours\n', 'one yours\nmine\n'],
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

/** "¦" parts the words as a writer sees them. */
const texts = {
  English: [
    'We ¦meet ¦at ¦ten ¦in ¦the ¦park¦. ¦Please ¦bring ¦a ¦towel¦.\nThe ¦bus ¦leaves ¦from ¦stop ¦B¦.\n',
    'soon ¦red ',
  ],
  Japanese: [
    '今日¦は¦朝¦から¦山¦に¦登り¦ました¦。¦昼ごはん¦は¦おにぎり¦と¦味噌汁¦です¦。\n明日¦は¦映画¦を¦見¦ます¦。\n',
    '庭¦赤い',
  ],
  Chinese: ['今天¦早上¦我们¦去¦爬山¦。¦午饭¦吃¦的¦是¦饭团¦和¦味噌汤¦。\n明天¦我¦和¦朋友¦去¦看¦电影¦。\n', '花园¦红色'],
  Thai: ['วันนี้¦เรา¦ไป¦เดินเล่น¦ที่¦สวนสาธารณะ¦ตอน¦เช้า ¦แล้ว¦กิน¦ข้าว¦กับ¦เพื่อน\nพรุ่งนี้¦จะ¦ไป¦ดู¦หนัง\n', 'สวน¦แดง'],
  tables: [
    '| ¦Day ¦| ¦Dish ¦|\n¦| --- | --- |\n¦| ¦Monday ¦| ¦Soup ¦|\n¦| ¦Tuesday ¦| ¦Rice ¦and ¦beans ¦|\n',
    'soon ¦red ',
  ],
  tasks: ['- [ ] ¦eggs\n¦- [ ] ¦oat ¦milk\n¦- [x] ¦bread\n¦- [ ] ¦tea ¦for ¦two\n¦  - [ ] ¦green\n', 'soon ¦red '],
} as const;

test.each(Object.entries(texts))('two who each change a word get both in %s', (_, [text, fresh]) => {
  const random = new SeededRandom(7);
  const [words, freshWords] = [text.split('¦'), fresh.split('¦')];
  const places = words.flatMap((word, at) => (/[\p{L}\p{N}]/u.test(word) ? at : []));
  let wrong = 0;
  for (let run = 0; run < 200; run++) {
    const [one, other] = [0, 1].map(() => places[random.below(places.length)] ?? 0) as [number, number];
    if (Math.abs(one - other) < 2) continue;
    const changed = (at: number) => {
      const word = words[at] ?? '';
      const next = freshWords[random.below(freshWords.length)] ?? '';
      if (random.below(2) === 0) return next + word;
      return word.endsWith('\n') ? `${next.trimEnd()}\n` : next;
    };
    const [mine, theirs] = [changed(one), changed(other)];
    const written = (changes: Readonly<Record<number, string>>) =>
      words.map((word, at) => changes[at] ?? word).join('');
    const merged = mergeText(written({}), written({ [one]: mine }), written({ [other]: theirs }));
    wrong += Number(merged !== written({ [one]: mine, [other]: theirs }));
  }
  expect(wrong).toBeLessThanOrEqual(2);
});
