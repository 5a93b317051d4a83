/*
 * Checks that days and the paths of their daily notes turn into each other, and that odd formats
 * are handled.
 */
import { expect, test } from 'vitest';
import { dailyPaths, hasUnknownTokens } from './dailyPaths';

test.each([
  ['daily/', 'YYYY-MM-DD', 'daily/2028-02-29.md'],
  ['', 'YYYY/MM/[Day] D.M.YY', '2028/02/Day 29.2.28.md'],
  ['a (b)', 'YYMMDD', 'a (b)/280229.md'],
])('daily notes in "%s" named %s', (dailyFolder, dailyFormat, path) => {
  const { pathOf, dayOf } = dailyPaths({ dailyFolder, dailyFormat });
  expect([pathOf('2028-02-29'), dayOf(path)]).toEqual([path, '2028-02-29']);
  // February 2028 has no 30th, and a path with another folder in front is no daily note, so both
  // give null.
  expect([dayOf(path.replace('29', '30')), dayOf(`x/${path}`)]).toEqual([null, null]);
});

test('a format that names its parts often holds nobody up', () => {
  const { pathOf, dayOf } = dailyPaths({ dailyFolder: '', dailyFormat: 'DM'.repeat(40) });
  // For 11 January each "DM" writes "111", so 40 of them and ".md" make 123 characters. The "x"
  // spoils the match at the very end, which would be slow if each part could match anew.
  expect([pathOf('2028-01-11').length, dayOf(`${'1'.repeat(120)}x.md`)]).toEqual([123, null]);
});

test('a format with parts of other programs is told from one with words', () => {
  const formats = ['YYYY-MM-DD', '[Day] D/M/YY', 'D. MMMM YYYY', 'dddd YYYY-MM-DD', 'YYYY Day D'];
  expect(formats.map(hasUnknownTokens)).toEqual([false, false, true, true, true]);
});
