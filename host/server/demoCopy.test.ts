/*
 * Builds a tiny vault in a temporary folder, copies it with a fixed "now", and compares names and
 * contents of the copy with days worked out by hand.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { copyDemoVault } from './demoCopy';

test('the copy plays around today, weekdays stay but for tasks, and bytes that are no text stay too', () => {
  const vault = mkdtempSync(join(tmpdir(), 'orvu-demo-test-'));
  for (const folder of ['daily', 'tasks']) mkdirSync(join(vault, folder));
  writeFileSync(join(vault, 'tasks/a.md'), 'due: 2026-10-14');
  // The last three must stay: February has no 30th, and the others have a digit too many.
  const day =
    'due: 2026-10-14\r\nat: 2026-10-31T19:00 [[daily/2025-12-31 x]] no days: 2026-02-30 12026-10-14 2026-10-141';
  writeFileSync(join(vault, 'daily/2026-10-14.md'), day);
  // Either of the first two bytes rules out text, so the day after them must survive.
  const picture = Buffer.from('\u00ff\u0000 2026-10-14', 'latin1');
  writeFileSync(join(vault, 'p.png'), picture);

  // 79 days after 2026-10-14: 79 / 7 rounds to 11 weeks, so days move by 77.
  const copy = copyDemoVault(vault, new Date(2027, 0, 1, 23, 30)); // A Friday; the nearest Wednesday is two days before.
  expect(readdirSync(join(copy, 'daily'))).toEqual(['2026-12-30.md']);
  expect(readFileSync(join(copy, 'daily/2026-12-30.md'), 'utf8')).toBe(
    'due: 2026-12-30\r\nat: 2027-01-16T19:00 [[daily/2026-03-18 x]] no days: 2026-02-30 12026-10-14 2026-10-141',
  );
  // Tasks move by the full 79 days, not 77.
  expect(readFileSync(join(copy, 'tasks/a.md'), 'utf8')).toBe('due: 2027-01-01');
  expect(readFileSync(join(copy, 'p.png'))).toEqual(picture);
  expect(readFileSync(join(vault, 'daily/2026-10-14.md'), 'utf8')).toBe(day);
  for (const folder of [vault, copy]) rmSync(folder, { recursive: true });
});
