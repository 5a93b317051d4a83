/*
 * Checks the helpers that take paths apart, sort them, tell a file's kind and turn them into
 * addresses, together with the user id that names a state file. The tests of addresses and user
 * ids first store vault settings, which `fileUrl` and `currentUserId` then read.
 */
import { expect, test } from 'vitest';
import { baseName, dirName, fileExtensionOf, joinPath } from '../shared/pathParts';
import { fileKind } from './fileKind';
import { fileUrl } from './fileUrl';
import { folderNotePath, newestPaths, recentExisting } from './paths';
import type { VaultEntry } from './records/vault';
import { isUserId, userStatePath } from './userFiles';
import { currentUserId, setVaultSettings } from './vaultSettings';

test.each([
  ['a/b/c.md', 'c.md', 'a/b', 'a/b/c.md/c.md.md'],
  ['top.md', 'top.md', '', 'top.md/top.md.md'],
  ['', '', '', null],
])('the parts of "%s"', (path, name, folder, folderNote) => {
  expect(baseName(path)).toBe(name);
  expect(dirName(path)).toBe(folder);
  // Joining must undo the split, also for a top-level file, whose folder is the empty string.
  expect(joinPath(folder, name)).toBe(path);
  expect(folderNotePath(path)).toBe(folderNote);
});

test('recent and newest items', () => {
  // "b" no longer exists; the others reversed are d, c, a, and the limit of 2 cuts "a".
  expect(recentExisting(['a', 'b', 'c', 'd'], new Set(['a', 'c', 'd']), 2)).toEqual(['d', 'c']);
  const entry = (path: string, mtime_ms: number) => ({ path, mtime_ms }) as VaultEntry;
  // "a" and "b" tie at 5, so their paths decide; "old" falls to the limit of 3.
  expect(newestPaths([entry('old', 1), entry('b', 5), entry('new', 9), entry('a', 5)], 3)).toEqual(['new', 'a', 'b']);
});

// Only the last extension counts, so "table.base.md" is markdown. A dot that starts the name, as
// in ".gitignore", begins no extension.
test.each([
  ['Report.TXT', 'code', 'txt'],
  ['photo.JPEG', 'image', 'jpeg'],
  ['table.base.md', 'markdown', 'md'],
  ['plan.canvas', 'canvas', 'canvas'],
  ['notes.table', 'base', 'table'],
  ['Makefile', 'binary', ''],
  ['a.b/.gitignore', 'binary', ''],
  ['app.mjs', 'code', 'mjs'],
  ['video.ts', 'code', 'ts'],
])('%s is %s', (path, kind, extension) => {
  expect(fileKind(path)).toBe(kind);
  expect(fileExtensionOf(path)).toBe(extension);
});

test('addresses of files are encoded segment by segment', () => {
  setVaultSettings({ vaultRoot: '/v', assetOrigin: 'https://assets.test', userId: 'local' });
  expect(fileUrl('a b/c#d.md')).toBe('https://assets.test/v/a%20b/c%23d.md');
  // Backslashes of the root become separators, and the drive's colon is encoded within its
  // segment.
  setVaultSettings({ vaultRoot: 'C:\\My vault', assetOrigin: 'https://assets.test', userId: 'local' });
  expect(fileUrl('a.md')).toBe('https://assets.test/C%3A/My%20vault/a.md');
});

test.each([
  ['local', true],
  ['0b54a2f6-7d0c-4b53-9f3e-0a1b2c3d4e5f', true],
  ['0B54A2F6-7D0C-4B53-9F3E-0A1B2C3D4E5F', false],
  ['LOCAL', false],
  ['local\n', false],
  ['../x', false],
  [7, false],
])('the user id %j', (id, valid) => {
  expect(isUserId(id)).toBe(valid);
  setVaultSettings({ vaultRoot: '/v', assetOrigin: 'https://assets.test', userId: id });
  // An id that fails the test is replaced by "local" when read, whereas `userStatePath` throws
  // instead of building a path from it.
  expect(currentUserId()).toBe(valid ? id : 'local');
  if (valid) expect(userStatePath(String(id))).toBe(`.orvu/users/${id}/state.json`);
  else expect(() => userStatePath(String(id))).toThrow('not a user id: "');
});
