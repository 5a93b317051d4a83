import { EditorState } from '@codemirror/state';
import { expect, test } from 'vitest';
import { lineBelow, putLineBelow, textForFile } from './lineBelow';

test.each([
  ['nothing more', 0, '', 'a'],
  ['words elsewhere', 0, 'b', 'ba'],
  ['a line from the file', 1, '\nb', 'a\nb'],
  ['words on it', 3, 'b', 'a\n\nb'],
])('an empty line below a note gets into the file with the first words on it: %s', (_, from, insert, file) => {
  const note = EditorState.create({ doc: 'a', extensions: lineBelow });
  const tapped = note.update({ changes: { from: 1, insert: '\n\n' }, effects: putLineBelow.of(1) }).state;
  expect(textForFile(tapped.update({ changes: { from, insert } }).state)).toBe(file);
});

test('words that are taken back leave no lines in it', () => {
  const note = EditorState.create({ doc: 'a', extensions: lineBelow });
  const tapped = note.update({ changes: { from: 1, insert: '\n\n' }, effects: putLineBelow.of(1) }).state;
  const written = tapped.update({ changes: { from: 3, insert: 'b' } }).state;
  expect(textForFile(written.update({ changes: { from: 3, to: 4 } }).state)).toBe('a');
});
