/*
 * Checks how nested property values are flattened into one line, into lines with a depth and into
 * a list of texts, and when a typed text turns into a number or a tick. The cases are plain tagged
 * values handed straight to the functions.
 */
import { expect, test } from 'vitest';
import { coerceTextValue, valueLines, valueText, valueTexts } from './frontmatterValues';
import type { FrontmatterValue } from './records/vault';

const text = (v: string): FrontmatterValue => ({ t: 'text', v });
const nested: FrontmatterValue = {
  t: 'object',
  v: [
    ['a', { t: 'number', v: 1 }],
    ['b', { t: 'list', v: [text('x'), { t: 'bool', v: true }] }],
    ['c', { t: 'object', v: [['d', { t: 'null' }]] }],
  ],
};

test('a nested value reads in one line, or line by line', () => {
  expect(valueText(nested)).toBe('a: 1, b: x, true, c: d: ');
  expect(valueLines(nested)).toEqual([
    { text: 'a: 1', depth: 0 },
    { text: 'b:', depth: 0 },
    { text: 'x', depth: 1 },
    { text: 'true', depth: 1 },
    { text: 'c:', depth: 0 },
    { text: 'd: ', depth: 1 },
  ]);
});

// The number 0 stays because items are turned into text before the empty ones are dropped. A comma
// inside a text doesn't split it.
test.each<[FrontmatterValue, string[]]>([
  [{ t: 'list', v: [text('a'), text(''), { t: 'null' }, { t: 'number', v: 0 }] }, ['a', '0']],
  [text('a, b'), ['a, b']],
  [text(''), []],
  [{ t: 'null' }, []],
])('the texts of %o', (value, expected) => {
  expect(valueTexts(value)).toEqual(expected);
});

// `Number('')` is 0, so an empty text needs its own check to give null.
test.each([
  ['number', ' 12.5 ', 12.5],
  ['number', '', null],
  ['number', 'twelve', null],
  ['checkbox', ' true', true],
  ['checkbox', 'false', false],
  ['checkbox', 'TRUE', null],
  ['text', '12', null],
] as const)('as a %s, "%s" is %s', (type, typed, expected) => {
  expect(coerceTextValue({ type }, text(typed))).toBe(expected);
});
