import { expect, test } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { mergeText } from './mergeText';

const longText = Array.from({ length: 2000 }, (_, at) => `word${at}`).join(' ');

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
  [
    'such words that have got another line since',
    '- end',
    '- yours end',
    '- mine\n- yours\n- end',
    '- mine\n- yours\n- end',
  ],
  ['a blank typed last', 'one\n\ntwo\n', 'one \n\ntwo\n', 'one\n\ntwo yours\n', 'one \n\ntwo yours\n'],
  [
    'a blank typed last behind lines that came through the room already',
    'A:\n\nB:\n',
    'A: one \ntwo\nB:\n',
    'A: one\ntwo\nyours\nB:\n',
    'A: one\ntwo\nyours\nB:\n',
  ],
  [
    'a paragraph that both have begun, below a line that ended in a blank',
    'one, ',
    'one, tw\n\nthree four',
    'one, two\n\nthree ',
    'one, two\n\nthree four',
  ],
  ['a word that begins like the next', 'to there', 'to a the there', 'to the there', 'to a the there'],
  ['a half-typed word', 'one end', 'one wri end', 'one writes on end', 'one writes on end'],
  [
    'two sentences at one place',
    'End.',
    'We need the stove. End.',
    'I take the tent and we need tea. End.',
    'We need the stove. I take the tent and we need tea. End.',
  ],
  ['two sentences with a word in common', 'To S.', 'To Ana says S.', 'To Ben says S.', 'To Ana says Ben says S.'],
  [
    'a task above one that the other corrects',
    '- [ ] eggs\n- [ ] Mlik 2 l\n',
    '- [ ] eggs\n- [ ] tea\n- [ ] Mlik 2 l\n',
    '- [ ] eggs\n- [ ] Milk 2 l\n',
    '- [ ] eggs\n- [ ] tea\n- [ ] Milk 2 l\n',
  ],
  [
    'a tick, and a word at the beginning of the same task',
    '- [ ] buy milk\n- [ ] tea\n',
    '- [x] buy milk\n- [ ] tea\n',
    '- [ ] please buy milk\n- [ ] tea\n',
    '- [x] please buy milk\n- [ ] tea\n',
  ],
  [
    'a word in a line that the other removed',
    'a\nold line\nc\n',
    'a\nold fine line\nc\n',
    'a\nc\n',
    'a\nold fine line\nc\n',
  ],
  ['a new line before the last one, which the other removes', 'a\nb', 'a\nnew\nb', 'a', 'a\nnew'],
  ['Enter before a word that the other replaces', 'one two', 'one\ntwo', 'one 2', 'one\n2'],
  ['a word replaced that the other removes', '- one two', '- mine two', '- two', '- mine two'],
  ['what both write in an empty line', 'a\n\nb', 'a\nmine\nb', 'a\nyours\nb', 'a\nmine\nyours\nb'],
  ['what both write in an empty item', '- [ ] ', '- [ ] tea', '- [ ] milk', '- [ ] tea\n- [ ] milk'],
  [
    'sections that both add',
    'Plan\n',
    'Plan\n\n## Ines\n\nHer words.\n',
    'Plan\n\n## Tomas\n\nHis words.\n',
    'Plan\n\n## Ines\n\nHer words.\n\n## Tomas\n\nHis words.\n',
  ],
  [
    'paragraphs that both add between others',
    'Hello\n\nBye',
    'Hello\n\nWood.\n\nBus.\n\nBye',
    'Hello\n\nTent.\n\nCar.\n\nBye',
    'Hello\n\nWood.\n\nBus.\n\nTent.\n\nCar.\n\nBye',
  ],
  [
    'blocks of code that both add',
    'a',
    'a\n```js\nmine\n```',
    'a\n```py\nyours\n```',
    'a\n```js\nmine\n```\n```py\nyours\n```',
  ],
  [
    'properties that both add',
    'a',
    '---\ntags: hut\n---\na',
    '---\ndue: soon\n---\na',
    '---\ntags: hut\ndue: soon\n---\na',
  ],
  [
    'rows of a new table',
    'a\n',
    'a\n\n| b |\n| - |\n| mine |\n',
    'a\n\n| b |\n| - |\n| yours |\n',
    'a\n\n| b |\n| - |\n| mine |\n| yours |\n',
  ],
  [
    'words behind one after which the other begins a list',
    'Bring a tent.\n',
    'Bring a tent and pans.\n',
    'Bring a stove.\n- gas\n',
    'Bring a stove and pans.\n- gas\n',
  ],
  [
    'a paragraph that one removes and the other goes on with',
    'a.\n\nb.\n\nc.',
    'a.\n\nc.',
    'a.\n\nb d.\n\nc.',
    'a.\n\nb d.\n\nc.',
  ],
  [
    'a new last paragraph that both have, and another word in the first',
    'a b.\n\nc.\n',
    'a d.\n\nc.\n\nnew.\n',
    'a b.\n\nc.\n\nnew.\n',
    'a d.\n\nc.\n\nnew.\n',
  ],
  ['a paragraph between two that the other joins', 'a.\n\nb.', 'a.\n\nnew.\n\nb.', 'a. b.', 'a.\n\nnew.\n\nb.'],
  ['a paragraph above those that the other removes', 'a.\n\nb.\nc', 'a.\n\nnew.\n\nb.\nc', 'a.', 'a.\n\nnew.'],
  ['a cell beside one that the other clears', '| a | b |  |', '| a | b | c |', '| a |  |  |', '| a |  | c |'],
  ['an item above a new paragraph', '- a\n\nb.', '- a\n\nnew.\n\nb.', '- a\n- c\n\nb.', '- a\n- c\n\nnew.\n\nb.'],
  [
    'a new block of code that both have, and a word below it',
    '```\na\n```\n\nb.',
    '```\na\n```\n\n```\nnew\n```\n\nb.',
    '```\na\n```\n\n```\nnew\n```\n\nc.',
    '```\na\n```\n\n```\nnew\n```\n\nc.',
  ],
  ['words before the full stop', 'See you.', 'See you at ten.', 'See you there.', 'See you at ten there.'],
  ['neighbouring lines that each removes', 'a\nb\nc\nd\n', 'a\nc\nd two\n', 'a\nb\nd\n', 'a\nd two\n'],
  ['a new line, and more in the one before', 'one\n', 'one\nmine\n', 'one yours\n', 'one yours\nmine\n'],
  ['a half-typed new line', 'one\nend\n', 'one\n- mi\nend\n', 'one\n- milk\nend\n', 'one\n- milk\nend\n'],
  ['lines that only begin alike', 'one\n', 'one\n- buy milk\n', 'one\n- buy eggs\n', 'one\n- buy milk\n- buy eggs\n'],
  ['a long addition, and one at the same place', 'a', `a\n${longText}`, 'a\nb', `a\n${longText}\nb`],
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
  [
    'a new task that both have, and one has ticked',
    '- [ ] a',
    '- [ ] a\n- [x] b',
    '- [ ] a\n- [ ] b\n- [ ] c',
    '- [ ] a\n- [x] b\n- [ ] c',
  ],
  [
    'a new task that one has twice, and the other has ticked',
    'a\n',
    'a\n- [ ] milk\n- [ ] milk\n',
    'a\n- [x] milk\n',
    'a\n- [x] milk\n- [ ] milk\n',
  ],
  ['a tick on a task that another has replaced', '- [ ] tea', '- [ ] coffee', '- [x] tea', '- [ ] coffee'],
  [
    'a tick on a task that the other corrects, and a new one below',
    '- [ ] Mlik',
    '- [ ] Milk\n- [ ] eggs',
    '- [x] Mlik',
    '- [x] Milk\n- [ ] eggs',
  ],
  ['a tick on a task that keeps a word', '- [ ] red tea', '- [ ] green tea', '- [x] red tea', '- [x] green tea'],
  [
    'a tick below a task that begins alike, and is removed',
    '- [ ] Call Ana\n- [ ] Call Ben\n- [ ] tea',
    '- [ ] Call Ben\n- [ ] tea',
    '- [ ] Call Ana\n- [x] Call Ben\n- [ ] tea',
    '- [x] Call Ben\n- [ ] tea',
  ],
  [
    'a new paragraph above two that are changed, and a word in the first of them',
    'We take the train.\n\nTomas cooks.\n',
    'Bring soap.\n\nWe take the early train.\n\nTomas cooks soup.\n',
    'We take the train home.\n\nTomas cooks.\n',
    'Bring soap.\n\nWe take the early train home.\n\nTomas cooks soup.\n',
  ],
  [
    'an item that both have replaced, and more in the one before',
    '- [ ] eggs\n- [ ] milk\n',
    '- [ ] eggs, ten\n- [ ] bread\n',
    '- [ ] eggs\n- [ ] bread\n',
    '- [ ] eggs, ten\n- [ ] bread\n',
  ],
  ['an item that both have emptied, and more in the one before', '- a\n- b', '- a c\n- ', '- a\n- ', '- a c\n- '],
  [
    'a paragraph that both have removed, and more in the one before',
    'a.\n\nb.\nc',
    'a. d\n\nc',
    'a.\n\nc',
    'a. d\n\nc',
  ],
  ['a blank line that both have removed, and a word below it', 'a\n\nb\n', 'a\nb\n', 'a\nb c\n', 'a\nb c\n'],
  ['a word in a note that the other one has emptied', 'a\n', '', 'a b\n', 'a b\n'],
  [
    'new items on top of a list',
    '# a\n\n- [ ] milk\n',
    '# a\n\n- [ ] tea\n- [ ] milk\n',
    '# a\n\n- [ ] rice\n- [ ] milk\n',
    '# a\n\n- [ ] tea\n- [ ] rice\n- [ ] milk\n',
  ],
  [
    'new items in the empty last line, and a word in the one before',
    '- buy mlik\n',
    '- buy mlik\n- eggs',
    '- buy milk\n- rice',
    '- buy milk\n- eggs\n- rice',
  ],
  [
    'paragraphs that both add at the end',
    'Plan\n',
    'Plan\n\nHer words.',
    'Plan\n\nHis words.',
    'Plan\n\nHer words.\n\nHis words.',
  ],
  ['an empty item that one fills, and a new one below', '- a\n- \n', '- a\n- b\n', '- a\n- \n- c', '- a\n- b\n- c'],
  ['a new line below a word that has gone, and one behind it', '- a b', '- a\n- new', '- a b c', '- a c\n- new'],
  ['a line that each replaces by another', 'a\ntea\nb', 'a\ncoffee\nb', 'a\nmilk\nb', 'a\nmilk\ncoffee\nb'],
  ['lines that begin alike, of which each removes one', 'a\nCall Ana\nCall Ben', 'a\nCall Ben', 'a\nCall Ana', 'a'],
  ['a word that both replace by the same', 'a dog ran', 'a cat ran', 'a cat ran home', 'a cat ran home'],
  ['Enter in a task, by both', '- [ ] a b', '- [ ] a\n- [ ] b', '- [ ] a\n- [ ] b c', '- [ ] a\n- [ ] b c'],
  ['Enter where the other writes a word', '- one two', '- one\n- two', '- one mine two', '- one mine\n- two'],
  ['a word changed in two ways', 'a dog', 'a cat', 'a cow', null],
  ['a time changed in two ways', 'Dentist 10:00', 'Dentist 11:00', 'Dentist 10:30', null],
  ['a date changed in two ways', '2026-01-04', '2026-02-01', '2026-01-11', null],
  ['words of which both have changed one', '山に登りました。', '山に行った。', '山に登りません。', null],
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

test('two who change neighbouring items of a list get exactly both changes', () => {
  const random = new SeededRandom(11);
  const someWords = () => Array.from({ length: 1 + random.below(4) }, () => `w${random.below(999)}`).join(' ');
  let wrong = 0;
  for (let run = 0; run < 500; run++) {
    const mark = random.pick(['- [ ] ', '- ', '1. ', '']);
    const items = Array.from({ length: 5 }, () => mark + someWords());
    const place = random.below(4);
    const changed = (item = '', isMine = false): string => {
      const fresh = mark + someWords();
      const changes = [
        isMine ? `${fresh}\n${item}` : `${item}\n${fresh}`,
        '',
        item.replace('[ ]', '[x]').replace(/\w+$/, someWords()),
        `${mark}please ${item.slice(mark.length)}`,
      ] as const;
      return random.pick(changes);
    };
    const [mine, theirs] = [changed(items[place], true), changed(items[place + 1])];
    const written = (changes: Readonly<Record<number, string>>) =>
      items.flatMap((item, at) => (changes[at] ?? item) || []).join('\n');
    const merged = mergeText(written({}), written({ [place]: mine }), written({ [place + 1]: theirs }));
    wrong += Number(merged !== written({ [place]: mine, [place + 1]: theirs }));
  }
  expect(wrong).toBeLessThanOrEqual(2);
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
