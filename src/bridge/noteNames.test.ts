/*
 * Checks that one known extension goes from the end, in upper or lower case, and others stay.
 */
import { expect, test } from 'vitest';
import { stripNoteExtension } from './noteNames';

test.each([
  ['Garden/Soil notes.md', 'Garden/Soil notes'],
  ['Seeds.XLSB', 'Seeds'],
  ['v1.2.markdown', 'v1.2'],
  ['plan.png', 'plan.png'],
])('%s is read as %s', (path, name) => {
  expect(stripNoteExtension(path)).toBe(name);
});
