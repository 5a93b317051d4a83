/*
 * Follows one picture through a series of changes and checks the version in its address, with a
 * sound file as the counterexample.
 */
import { beforeAll, expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { fileUrl, raiseFileVersions } from './fileUrl';
import { setVaultSettings } from './vaultSettings';

// `fileUrl` takes the origin and the vault's folder from these settings.
beforeAll(() => setVaultSettings(host.initOptions()));

test('a picture that has changed has another address, a new one has none but its own', () => {
  const change = (kind: 'create' | 'modify' | 'delete') => {
    raiseFileVersions(['bed.webp', 'note.md', 'rain.ogg'].map((path) => ({ path, kind })));
    return fileUrl('bed.webp').replace(/.*\//, '');
  };
  // The first 'create' finds no earlier version and adds none; the last one does, so it counts.
  expect((['create', 'modify', 'delete', 'create'] as const).map(change)).toEqual([
    'bed.webp',
    'bed.webp?v=1',
    'bed.webp?v=2',
    'bed.webp?v=3',
  ]);
  // A player would begin again.
  expect(fileUrl('rain.ogg')).toMatch(/ogg$/);
});
