/*
 * Checks how byte counts round and change unit, and when a noun takes its plural.
 */
import { expect, test } from 'vitest';
import { formatBytes, pluralize } from './countTexts';

// 1023.6 rounds to 1024 and so moves up to KB; GB is the last unit.
test.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1023.6, '1.0 KB'],
  [10_200, '10 KB'],
  [1024 * 1024 - 1, '1.0 MB'],
  [5 * 1024 ** 4, '5120 GB'],
])('%d bytes read as %s', (bytes, text) => {
  expect(formatBytes(bytes)).toBe(text);
});

test('only one of a thing is singular', () => {
  expect([0, 1, 2].map((count) => pluralize(count, 'item'))).toEqual(['0 items', '1 item', '2 items']);
  expect(pluralize(2, 'property', 'properties')).toBe('2 properties');
});
