/*
 * Checks that a new time takes on the written form of the old one. The zone is fixed to Berlin,
 * where summer time ends on 25 October 2026, between the two days used.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { cdp } from 'vitest/browser';
import { formatDateLike } from './formatDateLike';

const setZone = (timezoneId: string) => cdp().send('Emulation.setTimezoneOverride', { timezoneId });

beforeAll(() => setZone('Europe/Berlin'));
afterAll(() => setZone(''));

// Berlin is at +02:00 on the 24th and +01:00 on the 25th, so an offset that was the clock's own
// changes with the day, while +05:30 and "Z" stay.
test.each([
  ['a space and seconds', '2026-10-24 09:00:00', '2026-10-25T10:30', '2026-10-25 10:30:00'],
  ['the offset of the day', '2026-10-24T09:00:00+02:00', '2026-10-25T09:00', '2026-10-25T09:00:00+01:00'],
  ['an offset without colon', '2026-10-25T09:00+0100', '2026-10-24T09:00', '2026-10-24T09:00+0200'],
  ['the offset of another place', '2026-10-24T09:00:00+05:30', '2026-10-25T09:00', '2026-10-25T09:00:00+05:30'],
  ['UTC', '2026-10-24T09:00:00Z', '2026-10-25T09:00', '2026-10-25T09:00:00Z'],
  ['nothing of a bare day', '2026-10-24', '2026-10-25T09:00', '2026-10-25T09:00'],
  ['a bare day', '2026-10-24T09:00:00Z', '2026-10-25', '2026-10-25'],
])('a new time keeps %s', (_, old, time, written) => {
  expect(formatDateLike(old, time)).toBe(written);
});
