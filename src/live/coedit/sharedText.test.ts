import { expect, test } from 'vitest';
import * as Y from 'yjs';
import { diffWords } from '../../shared/text/lineDiff';
import { NoteText } from './NoteText';
import { applyFileChanges } from './sharedText';

test.each([
  ['this that', 0, 5, 'that'],
  ['cat bat sat', 4, 4, 'cat sat'],
  ['no no no', 0, 3, 'no no'],
  ['😀a😀a😁', 0, 3, '😀a😁'],
])('a deletion from "%s" that two find in the file before it comes through the room', (before, at, length, after) => {
  const writer = new Y.Doc();
  writer.getText('md').insert(0, before);
  const finders = [new Y.Doc(), new Y.Doc()];
  for (const finder of finders) {
    Y.applyUpdate(finder, Y.encodeStateAsUpdate(writer));
    const text = finder.get('md', NoteText);
    applyFileChanges(text, diffWords(before, after));
  }
  writer.getText('md').delete(at, length);
  for (const finder of finders) Y.applyUpdate(writer, Y.encodeStateAsUpdate(finder));
  expect(writer.getText('md').toString()).toBe(after);
});

test('a line that is merged behind a half-typed word leaves the word whole', () => {
  const [writer, finder] = [new Y.Doc(), new Y.Doc()];
  writer.clientID = 2 ** 32 - 1;
  writer.getText('md').insert(0, 'hal');
  Y.applyUpdate(finder, Y.encodeStateAsUpdate(writer));
  applyFileChanges(finder.get('md', NoteText), diffWords('hal', 'hal\nline'));
  writer.getText('md').insert(3, 'f');
  Y.applyUpdate(writer, Y.encodeStateAsUpdate(finder));
  expect(writer.getText('md').toString()).toBe('half\nline');
});
