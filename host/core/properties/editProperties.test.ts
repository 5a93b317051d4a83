/*
 * Holds `withProperty` to exact texts: a table row gives the text before, the edit and the text
 * after, so a lost comment or a changed blank fails. Edits in a block come first, then blocks that
 * appear and go with their property, the quoting of texts, and blocks that must be refused. `note`
 * puts block lines between two `---` and adds a body with a rule and a `key:` line, which a
 * careless search would hit. The cases share no state.
 */
import { expect, test } from 'vitest';
import { type NewValue, UneditableBlock, withProperty } from './editProperties';

/** Texts are given as lines of the block; the note's own text below must survive every edit. */
const note = (lines: string) => `---\n${lines}---\n# Note\n---\nkey: in the text\n`;

/**
 * `before` and `after` hold whole lines with their breaks, or nothing, since `note` sets the
 * closing `---` right behind them. A `value` of null takes the key away.
 */
type Case = [what: string, before: string, key: string, value: NewValue | null, after: string];

/**
 * The longest row shows how list lines are matched in order: `a` is found second among the new
 * texts, so `new` goes in above it and its line keeps quotes and comment. `b` is not found and
 * loses its line, `c` stays, and `- d` is left over for the end, quoted because of its dash.
 */
const edits: Case[] = [
  ['a text', 'a: 1\nb: old\nc: 3\n', 'b', 'new', 'a: 1\nb: new\nc: 3\n'],
  ['a value before a comment', 'due: 2026-10-14 # for sure\n', 'due', '2026-10-21', 'due: 2026-10-21 # for sure\n'],
  ['only that key, with its odd blanks', 'a :   1   \nb:\t2 \n', 'b', 3, 'a :   1   \nb:\t3 \n'],
  ['an empty value', 'due:\nb: 1\n', 'due', '2026-10-14', 'due: 2026-10-14\nb: 1\n'],
  ['an empty value before a comment', 'due: # when?\nb: 1\n', 'due', '2026-10-14', 'due: 2026-10-14 # when?\nb: 1\n'],
  ['an empty value above a comment', 'due:\n# next\nb: 1\n', 'due', 'x', 'due: x\n# next\nb: 1\n'],
  ['a value in double quotes', 'a: "old" # c\n', 'a', 'say "hi"', 'a: "say \\"hi\\"" # c\n'],
  ['a value in single quotes', "a: 'old'\n", 'a', "Ana's", "a: 'Ana''s'\n"],
  ['a text over several lines', 'a: |\n  one\n  two\n\n# c\nb: 1\n', 'a', 'x', 'a: x\n\n# c\nb: 1\n'],
  ['a text that begins below its key', 'a:\n  one\n  two\nb: 1\n', 'a', 'x', 'a:\n  x\nb: 1\n'],
  ['a text with line breaks', 'a: 1\n', 'a', 'one\ntwo', 'a: "one\\ntwo"\n'],
  ['a key in quotes', '"my key": 1\nb: 1\n', 'my key', 2, '"my key": 2\nb: 1\n'],
  ['a key that is a number', '2026: 1\n', '2026', 2, '2026: 2\n'],
  ['an object', 'a: {x: 1, y: 2} # c\n', 'a', 'z', 'a: z # c\n'],
  ['a list by a text', 'a: # c\n  - 1\n  - 2\nb: 1\n', 'a', 'z', 'a: z # c\nb: 1\n'],
  ['a text by a list', 'a: z # c\n', 'a', ['x', 'y, z'], 'a: [x, "y, z"] # c\n'],
  ['a list by an empty one', 'a:\n- 1\n- 2\nb: 1\n', 'a', [], 'a: []\nb: 1\n'],
  ['items of a list in brackets', "a: ['x', y, 007]\n", 'a', ['x', '007', 'n: 1'], 'a: [\'x\', 007, "n: 1"]\n'],
  ['links without quotes', 'a: [[[A]], [[B]]]\n', 'a', ['[[B]]', '[[C]]'], 'a: [[[B]], "[[C]]"]\n'],
  [
    'items of a list in lines, whose comments stay',
    'tags:\n  # mine\n  - "a" # one\n  # more\n  - b\n  - c\n# end\nb: 1\n',
    'tags',
    ['new', 'a', 'c', '- d'],
    'tags:\n  # mine\n  - new\n  - "a" # one\n  # more\n  - c\n  - "- d"\n# end\nb: 1\n',
  ],
  ['a list in lines without indentation', 'tags:\n- a\n- b\nb: 1\n', 'tags', ['b', 'c'], 'tags:\n- b\n- c\nb: 1\n'],
  ['numbers of a list, which stay numbers', 'a:\n  - 1\n  - 2\n', 'a', ['1', '2', '3'], 'a:\n  - 1\n  - 2\n  - "3"\n'],
  ['a new key', 'a: 1\n# end\n', 'b', true, 'a: 1\n# end\nb: true\n'],
  ['a new key behind a list', 'a:\n- 1\n', 'b', 2, 'a:\n- 1\nb: 2\n'],
  ['a new key behind a text over several lines', 'a: |+\n  x\n\n', 'b', 2, 'a: |+\n  x\n\nb: 2\n'],
  ['a new key behind an empty one', 'a:\n', 'b', 2, 'a:\nb: 2\n'],
  ['a new key in an indented block', '  a: 1\n', 'b', 2, '  a: 1\n  b: 2\n'],
  ['a new key in an empty block', '', 'b', 2, 'b: 2\n'],
  ['a new key among comments alone', '# c\n', 'b', 2, '# c\nb: 2\n'],
  ['a new key that needs quotes', 'a: 1\n', 'x: y', 2, 'a: 1\n"x: y": 2\n'],
  ['a key named like a part of every object', 'a: 1\n', '__proto__', 'x', 'a: 1\n__proto__: x\n'],
  ['nothing, when a missing key goes', 'a: 1\n', 'b', null, 'a: 1\n'],
  ['a key that goes', '# top\na: 1 # c\n# mid\nb: 2\n', 'a', null, '# top\n# mid\nb: 2\n'],
  ['a key without value that goes', 'a: # c\nb: 2\n', 'a', null, 'b: 2\n'],
  ['a list that goes', 'x: 1\na:\n  - 1\n  - 2\n\n# c\nb: 2\n', 'a', null, 'x: 1\n\n# c\nb: 2\n'],
  ['a text over several lines that goes', 'a: >-\n  one\n\n  two\nb: 2\n', 'a', null, 'b: 2\n'],
  ['a text in quotes over two lines that goes', 'a: "one\n  two" # c\nb: 2\n', 'a', null, 'b: 2\n'],
  ['a value that goes with its comments', 'a: |\n  x\nb:\n  c: 1\n  # in\n# out\n', 'b', null, 'a: |\n  x\n# out\n'],
  ['the last key, and a comment keeps the block', '# c\na: 1\n', 'a', null, '# c\n'],
  ['a key beside one that stands there twice', 'a: 1\na: 2\nb: 1\n', 'b', 2, 'a: 1\na: 2\nb: 2\n'],
];

test.each(edits)('changes %s', (_, before, key, value, after) => {
  expect(withProperty(note(before), key, value)).toBe(note(after));
  // Turns the breaks of the body to Windows ones as well. The `\\n` in the row with line breaks is
  // a backslash and a letter, so it stays as it is.
  const windows = (text: string) => note(text).replaceAll('\n', '\r\n');
  expect(withProperty(windows(before), key, value)).toBe(windows(after));
});

test.each<[string, string, string]>([
  ['a text without a block', 'Hello\n', '---\nkey: v\n---\nHello\n'],
  ['an empty file', '', '---\nkey: v\n---\n'],
  ['Windows line ends', 'Hello\r\nyou\n', '---\r\nkey: v\r\n---\r\nHello\r\nyou\n'],
  ['a byte-order mark', '\uFEFFHello', '\uFEFF---\nkey: v\n---\nHello'],
  ['a byte-order mark before a block', '\uFEFF---\na: 1\n---\n', '\uFEFF---\na: 1\nkey: v\n---\n'],
  ['a line that only looks like a block', '----\na: 1\n----\n', '---\nkey: v\n---\n----\na: 1\n----\n'],
  ['mixed line ends', '---\na: 1\r\nb: 2\n---\r\nx\ry\r\n', '---\na: 1\r\nb: 2\nkey: v\n---\r\nx\ry\r\n'],
  ['a second line with blanks behind it', '---\na: 1\n--- \t\nx', '---\na: 1\nkey: v\n--- \t\nx'],
])('adds a property to %s', (_, before, after) => {
  expect(withProperty(before, 'key', 'v')).toBe(after);
  // The way back must restore the text to the character: a block made for `key` goes whole, while
  // one that held `a` only loses the new line.
  expect(withProperty(after, 'key', null)).toBe(before);
});

test('an emptied block stays where the text behind it would read as one', () => {
  // Without the two lines left at the top, the body would begin with `---` and `b` would turn from
  // text into a property.
  expect(withProperty('---\na: 1\n---\n---\nb: 2\n---\n', 'a', null)).toBe('---\n---\n---\nb: 2\n---\n');
});

// A colon or `#` inside a word needs no quotes, as the web address shows; a colon before a blank
// or at the end, or a `#` behind a blank, does.
test.each<[text: string, source: string]>([
  ['Call Tomas', 'Call Tomas'],
  ['2026-10-14', '2026-10-14'],
  ['2026-10-14T09:30', '2026-10-14T09:30'],
  ['https://example.org/a#b', 'https://example.org/a#b'],
  ['Überraschung 🎉, really', 'Überraschung 🎉, really'],
  ['', '""'],
  ['12', '"12"'],
  ['1_000', '"1_000"'],
  ['12:30', '"12:30"'],
  ['yes', '"yes"'],
  ['Null', '"Null"'],
  ['~', '"~"'],
  [' x', '" x"'],
  ['x ', '"x "'],
  ['a: b', '"a: b"'],
  ['a #b', '"a #b"'],
  ['a:', '"a:"'],
  ['- a', '"- a"'],
  ['[[X]]', '"[[X]]"'],
  ['#tag', '"#tag"'],
  ['a\tb', '"a\\tb"'],
  ['...', '"..."'],
])('writes the text %j as %s', (text, source) => {
  expect(withProperty('---\n---\n', 'key', text)).toBe(`---\nkey: ${source}\n---\n`);
});

// The last column is a part of the message and tells which check refused. With `&x`, for example,
// the edit itself succeeds, but `b` reads differently afterwards, so the comparison of before and
// after rejects it.
test.each([
  ['broken YAML', 'a: [1\n', 'not valid YAML'],
  ['a list', '- a\n', 'lines like'],
  ['a mapping in braces', '{a: 1}\n', 'lines like'],
  ['the key twice', 'key: 1\nkey: 2\n', 'key stands in it twice'],
  ['a value that another one repeats', 'key: &x 1\nb: *x\n', "can't be told apart"],
  ['a marked key', '? key\n: 1\n', 'rare way'],
  ['an end mark', 'a: 1\n...\n', "can't be told apart"],
  ['a few lines that stand for billions of values', bomb(), 'told apart'],
])('leaves a block with %s alone', (_, block, reason) => {
  expect(() => withProperty(note(block), 'key', 'v')).toThrow(UneditableBlock);
  expect(() => withProperty(note(block), 'key', 'v')).toThrow(reason);
});

// In the first block `b` would change from 1 to empty, which the comparison of values notices. In
// the other three the remaining values read the same before and after, so only the count of
// aliases without an anchor above them gives the loss away.
test.each(['key: &x 1\nb: *x\n', 'key: &x\nb: *x\n', 'key: [&x a]\n*x : 1\n', '&x key: 1\nb: *x\n'])(
  'does not take away what is referred to below: %j',
  (block) => {
    expect(() => withProperty(note(block), 'key', null)).toThrow(UneditableBlock);
  },
);

test('leaves a block without an end alone', () => {
  // An open block must not count as no block, or a second one would be put in front of it.
  expect(() => withProperty('---\na: 1\n', 'key', 'v')).toThrow('no closing');
});

/**
 * Ten short lines in which each list names the one above nine times, so `l9` stands for 9^9 =
 * 387,420,489 copies of `x`. It parses quickly; reading its values hits the limit and gives null,
 * which refuses the edit. It has to be a hoisted function, as the table above calls it while the
 * module loads.
 */
function bomb(): string {
  const line = (level: number) => `l${level}: &l${level} [${`*l${level - 1},`.repeat(9)}]\n`;
  return `l0: &l0 [x]\n${Array.from({ length: 9 }, (_, level) => line(level + 1)).join('')}`;
}
