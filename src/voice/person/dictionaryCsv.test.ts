/*
 * Checks that the dictionary's CSV survives a round trip, and how loosely written files are read.
 */
import { expect, test } from 'vitest';
import { dictionaryCsv, parseDictionaryCsv } from './dictionaryCsv';

// Each awkward text is tried both as a word and as a replacement.
test('a dictionary goes through CSV and back unchanged', () => {
  const entries = ['a, b', 'say "hi"', '"', '""', 'two\r\nlines', 'one\nmore', '東京', 'שלום 🌳'].flatMap((word) => [
    { word, replace: null },
    { word: 'x', replace: word },
  ]);
  expect(parseDictionaryCsv(dictionaryCsv(entries))).toEqual(entries);
  expect(dictionaryCsv([])).toBe('word,replace');
  expect(dictionaryCsv([{ word: 'a,b', replace: null }])).toBe('word,replace\r\n"a,b",');
});

// In the long cells, 59 letters and an emoji make 61 UTF-16 units; the cut at 60 would split the
// emoji, so 59 remain.
test.each([
  [
    'a loose header and any line end',
    '\uFEFF Word , REPLACE ,x\ra,b,c\n,gone\r\n d \n',
    [
      ['a', 'b'],
      ['d', null],
    ],
  ],
  ['quotes inside a cell, or never closed', 'word,replace\na"b,c"d,"e\nf', [['ab,cd', 'e\nf']]],
  ['long cells', `word,replace\n${'w'.repeat(70)},${'r'.repeat(59)}🌳`, [['w'.repeat(60), 'r'.repeat(59)]]],
  ['no header', 'pear,Pear', undefined],
  ['nothing', '', undefined],
])('reading %s', (_, text, rows) => {
  // The optional chaining turns a null result into undefined, hence the expected values.
  expect(parseDictionaryCsv(text)?.map(({ word, replace }) => [word, replace])).toEqual(rows);
});
