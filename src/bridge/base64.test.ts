/*
 * Sends bytes to base64 and back, with lengths for each padding case, one full slice of 32768, and
 * several slices.
 */
import { expect, test } from 'vitest';
import { base64ToBytes, bytesToBase64 } from './base64';

test.each([0, 1, 2, 3, 32768, 100_000])('%i bytes survive the bridge', (length) => {
  const bytes = Uint8Array.from({ length }, (_, index) => (index * 7) % 256);
  const text = bytesToBase64(bytes);
  expect(text).toHaveLength(Math.ceil(length / 3) * 4);
  expect(base64ToBytes(text).join()).toBe(bytes.join());
});
