/*
 * Checks that the reason shown for a failed write loses its prefix and path, and that a message of
 * another form stays whole.
 */
import { expect, test } from 'vitest';
import { firstWord, frontmatterErrorReason } from './hostErrors';

// The path ends at the first colon; the reason after it may hold colons and line breaks.
test.each([
  [
    'ORVU_FM_UNSUPPORTED: cannot safely edit frontmatter of a/b.md: two keys\nare alike: due',
    'two keys\nare alike: due',
  ],
  ['ORVU_FM_UNSUPPORTED:   locked', 'locked'],
  ['the disk is full', 'the disk is full'],
])('%s', (message, reason) => {
  expect(frontmatterErrorReason(message)).toBe(reason);
});

test('a problem names its property first', () => {
  expect(firstWord('due should be a date')).toBe('due');
  expect(firstWord(' due')).toBe('');
});
