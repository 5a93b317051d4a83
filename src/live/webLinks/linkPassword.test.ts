/*
 * Checks that the list holds 2048 distinct words and that only the low 11 bits of a value count:
 * 2048 gives word 0, 65535 word 2047.
 */
import { expect, test } from 'vitest';
import { generateLinkPassword } from './linkPassword';
import { shareWords } from './shareWords';

test('every word is equally likely', () => {
  expect(shareWords).toHaveLength(2048);
  expect(new Set(shareWords.filter((word) => /^[a-z]{3,10}$/.test(word))).size).toBe(2048);
  expect(generateLinkPassword(() => Uint16Array.of(0, 2048, 2047, 65535))).toBe(
    `acid-acid-${shareWords[2047]}-${shareWords[2047]}`,
  );
  expect(generateLinkPassword()).not.toBe(generateLinkPassword());
});
