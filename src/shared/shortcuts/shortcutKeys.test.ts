/*
 * Checks how shortcuts are written and matched. The platform is passed in each time, so the
 * results don't depend on the machine that runs the tests.
 */
import { expect, test } from 'vitest';
import { formatShortcutKeys, matchesShortcut } from './shortcutKeys';

// The second case lists `alt` before `mod`: the written order is fixed and doesn't follow the
// object's.
test.each([
  [{ key: 's', mod: true, shift: true }, '⌘⇧S', 'Ctrl+Shift+S'],
  [{ key: 'ArrowLeft', alt: true, mod: true }, '⌘⌥←', 'Ctrl+Alt+←'],
  [{ key: 'Escape' }, 'Esc', 'Esc'],
])('%o is written for each platform', (shortcut, onMac, elsewhere) => {
  expect(formatShortcutKeys(shortcut, 'meta')).toBe(onMac);
  expect(formatShortcutKeys(shortcut, 'ctrl')).toBe(elsewhere);
});

// A capital "S" without Shift is what Caps Lock gives.
test.each([
  ['in capitals', { key: 'S', metaKey: true }, true],
  ['with the other mod key too', { key: 's', metaKey: true, ctrlKey: true }, true],
  ['with only the other mod key', { key: 's', ctrlKey: true }, false],
  ['with shift', { key: 's', metaKey: true, shiftKey: true }, false],
  ['without mod', { key: 's' }, false],
])('Command+S pressed %s', (_, press, matches) => {
  expect(matchesShortcut({ key: 's', mod: true }, new KeyboardEvent('keydown', press), 'meta')).toBe(matches);
});
