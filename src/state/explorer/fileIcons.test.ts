/*
 * Checks that extensions count before the kind, in capitals too, and that ".json" alone has no
 * extension.
 */
import { expect, test } from 'vitest';
import { fileIconOf } from './fileIcons';

test.each([
  ['Tea.MD', 'asset', 'file-text'],
  ['Seeds.ods', 'asset', 'sheet'],
  ['.json', 'asset', 'file'],
  ['board', 'canvas', 'workflow'],
  ['tea.png', 'asset', 'file'],
] as const)('%s (%s) has the glyph "%s"', (path, kind, icon) => {
  expect(fileIconOf(path, kind)).toBe(icon);
});
