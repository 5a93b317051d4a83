import { expect, test } from 'vitest';
import * as Y from 'yjs';
import { host } from '../../../tests/support/pageHost';
import { startPage } from '../../../tests/support/testPage';
import { vaultError } from '../../bridge/vaultTree';
import { SharedNote } from './SharedNote';
import { adoptRoomText, seedClientId, seedFromNote, seedingDecision } from './seedText';

startPage();

const note = (editorText: string, savedText: string, base?: string) => ({
  path: 'a.md',
  editorText,
  savedText,
  base,
  fileBase: undefined,
});

/** What has come from the room. */
function roomNote(text: string): SharedNote {
  const shared = new SharedNote();
  shared.text.insert(0, text);
  return shared;
}

test.each([
  [799, false, false, false, 'wait'],
  [800, false, false, false, 'local'],
  [3799, false, false, true, 'wait'],
  [3800, false, false, true, 'local'],
  [0, true, false, true, 'remote'],
  [9000, true, true, false, 'wait'],
])('after %i ms, remote %s, partial %s, earlierPeer %s: %s', (elapsed, remote, partial, earlierPeer, decision) => {
  expect(seedingDecision({ elapsed, remote, partial, earlierPeer })).toBe(decision);
});

test('two seeds of one saved text merge into one, with the unsaved edits of both', () => {
  const [one, other] = [new SharedNote(), new SharedNote()];
  seedFromNote(one, note('A\nsaved\n', 'saved\n'));
  seedFromNote(other, note('saved\nB\n', 'saved\n'));
  Y.applyUpdate(one.doc, Y.encodeStateAsUpdate(other.doc));
  expect(one.text.toString()).toBe('A\nsaved\nB\n');
  expect(['00000000ff', 'ffffffff00'].map(seedClientId)).toEqual([1, 2147483647]);
});

test('words that came before the seed on which they were written keep their places, and so do the unsaved edits', () => {
  const [one, other, empty] = [new SharedNote(), new SharedNote(), new SharedNote()];
  const saved = note('one\n\ntwo\n', 'one\n\ntwo\n');
  seedFromNote(other, saved);
  seedFromNote(empty, saved);
  other.text.insert(3, ' theirs');
  Y.applyUpdate(one.doc, Y.encodeStateAsUpdate(other.doc, Y.encodeStateVector(empty.doc)));
  seedFromNote(one, { ...saved, editorText: 'one\n\ntwo mine\n' });
  expect(one.text.toString()).toBe('one theirs\n\ntwo mine\n');
});

test('a file that the room has never seen is kept in a copy, and a failure to keep it is told', () => {
  host.files.write('a.md', 'disk');
  const shared = roomNote('room');
  adoptRoomText(shared, note('known', 'known', 'known'));
  expect(vaultError.value).toBeNull();
  adoptRoomText(shared, note('disk', 'disk'));
  const [reason, copy = ''] = vaultError.value?.split('; it is in ') ?? [];
  expect(reason).toBe('a.md: the note on disk had text nobody in the live note has seen');
  expect([host.files.read(copy), shared.text.toString()]).toEqual(['disk', 'room']);
  host.fail('conflictSidecar', 'full');
  expect(() => adoptRoomText(shared, note('disk', 'disk'))).toThrow('full');
  expect(vaultError.value).toContain(', and it could not be kept (full)');
});

test.each([
  ['the room has more of', 'one hello\n', 'one hel\n', 'one hello\n'],
  ['the editor has more of', 'one hel\n', 'one hello\n', 'one hello\n'],
  ['the editor has more before', 'one-b\n', 'one+a-b\n', 'one+a-b\n'],
])('typing that %s stands once', (_, room, editor, merged) => {
  const shared = roomNote(room);
  adoptRoomText(shared, note(editor, 'one\n', 'one\n'));
  expect(shared.text.toString()).toBe(merged);
});

test('of a file that the room has never seen only what was typed since goes into its text, and a copy has all', () => {
  const shared = roomNote('one\n\ntwo\n');
  const editorText = 'one old\n\ntwo typed\n';
  expect(adoptRoomText(shared, note(editorText, 'one old\n\ntwo\n'))).toBe('copy');
  const copy = vaultError.value?.split('; it is in ')[1] ?? '';
  expect([shared.text.toString(), host.files.read(copy)]).toEqual(['one\n\ntwo typed\n', editorText]);
});
