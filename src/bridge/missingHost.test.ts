/*
 * Calls and events to a host that isn't there throw at once, while a request reports the same
 * error by rejecting its promise.
 */
import { expect, test } from 'vitest';
import { callHost, sendHostEvent } from './hostCall';
import { requestHost } from './hostRequest';

test('a page without a host says so whenever it wants something', async () => {
  const missing = 'ORVU_ERROR: the orvuHost bridge is not installed';
  expect(() => callHost('exists', ['a.md'])).toThrow(missing);
  expect(() => sendHostEvent('close', {})).toThrow(missing);
  await expect(requestHost('host.rescan')).rejects.toThrow(missing);
});
