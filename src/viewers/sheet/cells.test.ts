/*
 * Pins down the rules for column names, copying, filling, jumping, merging edits, sums and error
 * texts, with literal values and no page.
 */
import { expect, test } from 'vitest';
import { columnLetters } from './cells';
import { cellsToTsv, parseTsv } from './cellTexts';
import { jumpToDataEdge } from './cursor';
import { fillSeries } from './fillSeries';
import { stripSheetErrorPrefix } from './sheetBook';
import { mergeSheetEdits } from './sheetEdits';
import { rangeNumberStats } from './sheetStatus';

test('columns are lettered', () => {
  expect([0, 25, 26, 701, 702].map(columnLetters)).toEqual(['A', 'Z', 'AA', 'ZZ', 'AAA']);
});

// The line break inside the quoted cell has to survive, while the one added at the end must not
// make another row.
test('copied cells come back as they were', () => {
  const rows = [['a\tb', '"q"', ''], ['two\r\nlines']];
  expect(parseTsv(`${cellsToTsv(rows)}\r\n`)).toEqual(rows);
});

// Leading zeros are kept. Numbers above 2^53, where doubles skip whole numbers, are repeated like
// text.
test.each([
  ['1 3', '5 7 9'],
  ['0.1 0.2', '0.3 0.4 0.5'],
  ['a 2', 'a 2 a'],
  ['0098 0099', '0100 0101 0102'],
  ['12345678901234567 12345678901234568', '12345678901234567 12345678901234568 12345678901234567'],
  ['1', '1 1 1'],
])('%s is continued as %s', (seeds, series) => {
  expect(fillSeries(seeds.split(' '), 3).join(' ')).toBe(series);
});

test('a jump goes to the edges of runs', () => {
  // Rows 2 to 4 are filled. From 4, the end of the run, the jump is one step, and from 5 it finds
  // nothing more and stops at the last row.
  const tab = { rows: 9, cols: 1, cells: [[], [], ['a'], ['b'], ['c']] };
  expect([0, 2, 4, 5, 8].map((row) => jumpToDataEdge({ row, col: 0 }, 'down', tab).row)).toEqual([2, 4, 5, 8, 8]);
});

// The merged edit keeps the first `before` and takes the later time. A gap of 600 still merges,
// 601 doesn't, and neither does another row.
test('only quick edits of one cell merge', () => {
  const step = (at: number, row = 0) => ({
    tab: 'a',
    at,
    before: [{ row, col: 0, text: `${at}` }],
    after: [{ row, col: 0, text: 'x' }],
  });
  expect(mergeSheetEdits(step(0), step(600))).toEqual({ ...step(0), at: 600 });
  expect([step(601), step(1, 1)].map((next) => mergeSheetEdits(step(0), next))).toEqual([null, null]);
});

test('a formatted number counts in sums', () => {
  const tab = { name: '', rows: 1, cols: 3, usedRow: 0, usedCol: 2, flags: [[1, 3, 0]] };
  // "1,234.50" counts as 1234.5 and the formula by its shown 1, so the average is 1235.5 / 2. The
  // "x" is only counted, and the rectangle may reach past the data.
  const texts = { cells: [['1234.5', '=1', 'x']], display: [['1,234.50', '1', 'x']] };
  const stats = rangeNumberStats({ ...tab, ...texts }, { top: 0, left: 0, bottom: 4, right: 4 });
  expect(stats).toEqual({ count: 3, numeric: 2, sum: 1235.5, average: 617.75 });
});

test('of a refusal only the reason is shown', () => {
  const texts = ['E: cannot safely edit a.csv: why: so', 'E: cannot safely edit a.csv', 'E: other'];
  expect(texts.map(stripSheetErrorPrefix)).toEqual(['why: so', 'cannot safely edit a.csv', 'E: other']);
});
