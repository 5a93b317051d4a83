import { expect, test } from 'vitest';
import * as Y from 'yjs';
import { host } from '../../../tests/support/pageHost';
import { startPage } from '../../../tests/support/testPage';
import { sha256Hex } from '../../bridge/sha256';
import { vaultError } from '../../bridge/vaultTree';
import { RecentHashes } from './hashList';
import { adoptRoomText, seedClientId, seedFromNote, seedingDecision } from './seedText';

startPage();

const note = (editorText: string, savedText: string) => ({
  path: 'a.md',
  editorText,
  savedTexts: [savedText] as const,
  left: undefined,
});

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
  const [one, other] = [new Y.Doc(), new Y.Doc()];
  seedFromNote(one, note('A\nsaved\n', 'saved\n'));
  seedFromNote(other, note('saved\nB\n', 'saved\n'));
  Y.applyUpdate(one, Y.encodeStateAsUpdate(other));
  expect(one.getText('md').toString()).toBe('A\nsaved\nB\n');
  expect(['00000000ff', 'ffffffff00'].map(seedClientId)).toEqual([1, 2147483647]);
});

test('a file that the room has never seen is kept in a copy, and a failure to keep it is told', () => {
  host.files.write('a.md', 'disk');
  const doc = new Y.Doc();
  const text = doc.getText('md');
  text.insert(0, 'room');
  const recentHashes = new RecentHashes();
  recentHashes.add(sha256Hex('known'));
  adoptRoomText(doc, recentHashes, note('known', 'known'));
  expect(vaultError.value).toBeNull();
  adoptRoomText(doc, recentHashes, note('disk', 'disk'));
  const [reason, copy = ''] = vaultError.value?.split('; it is in ') ?? [];
  expect(reason).toBe('a.md: the note on disk had text nobody in the live note has seen');
  expect([host.files.read(copy), text.toString()]).toEqual(['disk', 'room']);
  host.fail('conflictSidecar', 'full');
  adoptRoomText(doc, recentHashes, note('disk', 'disk'));
  expect(vaultError.value).toContain(', and it could not be kept (full)');
});

test.each([
  ['the room has more of', 'one hello\n', 'one hel\n', 'one hello\n'],
  ['the editor has more of', 'one hel\n', 'one hello\n', 'one hello\n'],
  ['the editor has more before', 'one-b\n', 'one+a-b\n', 'one+a-b\n'],
  ['ends a word of the room', 'one15\n', 'one5\n', 'one155\n'],
  ['ends in a word of the room', 'one5\n', 'one15\n', 'one515\n'],
])('typing that %s stands once', (_, room, editor, merged) => {
  const doc = new Y.Doc();
  const text = doc.getText('md');
  text.insert(0, room);
  const recentHashes = new RecentHashes();
  recentHashes.add(sha256Hex('one\n'));
  adoptRoomText(doc, recentHashes, note(editor, 'one\n'));
  expect(text.toString()).toBe(merged);
});

test('saved and unsaved words that the room has never seen go into its text', () => {
  const doc = new Y.Doc();
  const text = doc.getText('md');
  text.insert(0, 'one\n\ntwo\n');
  adoptRoomText(doc, new RecentHashes(), note('one saved\n\ntwo typed\n', 'one saved\n\ntwo\n'));
  expect(text.toString()).toBe('one saved\n\ntwo typed\n');
});
