/*
 * Runs `chordProblem` and `chordKeyName` over tables of refused and accepted input.
 */
import { expect, test } from 'vitest';
import { chordKeyName, chordProblem } from './chords';

// "Ctrl++" splits into "Ctrl" and "+", so the plus counts as an ordinary key.
test.each([
  ['', 'Press a shortcut.'],
  ['Alt+Tab', 'Alt+Tab belongs to the system.'],
  ['Super+L', 'Super+L belongs to the system.'],
  ['F5', 'Add a modifier key, like Ctrl.'],
  ['+', 'Add a modifier key, like Ctrl.'],
  ['Ctrl+Super+P', "Ctrl+Super+P is orvu's Quick switcher shortcut."],
  ['Shift+U', "Shift+U is orvu's Mark as unread shortcut."],
  ['Ctrl+Alt', null],
  ['Ctrl++', null],
])('the problem of "%s"', (chord, problem) => {
  expect(chordProblem(chord)).toBe(problem);
});

// 'ф' is named by its place, KeyA; 'ö' has no such code and falls back to its character.
test.each([
  ['Meta', 'MetaLeft', 'Super'],
  ['ф', 'KeyA', 'A'],
  ['!', 'Digit1', '1'],
  [' ', 'Space', 'Space'],
  ['ö', 'Semicolon', 'Ö'],
  ['Dead', 'Equal', null],
])('the key "%s" at %s is named %s', (key, code, name) => {
  expect(chordKeyName({ key, code })).toBe(name);
});
