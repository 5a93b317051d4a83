/*
 * Writes the user's file of shared folders to the test host and checks what `localSpaces` makes of
 * it, from complete entries to a broken or absent file.
 */
import { expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { localSpaces } from './localSpaces';

const path = '.orvu/users/local/spaces.json';
const whole = {
  vault_id: 'v1',
  prefix: 'shared',
  name: 'Ours',
  role: 'owner',
  joined_at: '2026-01-02',
  remote: 'ours',
};
/**
 * What remains of an entry with little but its id and folder: the folder's last part as name, the
 * lesser role and no `remote`.
 */
const plain = { vault_id: 'v1', prefix: 'shared', name: 'shared', role: 'editor', joined_at: '' };

// In the last case each entry fails for its own reason: a path that climbs out, a text instead of
// a record, and no `vault_id`.
test.each([
  ['an entry stays as it is', [whole], [whole]],
  [
    'what is missing or odd has its default',
    [{ vault_id: 'v1', prefix: '\\shared/', role: 'Owner', remote: 'a/b' }],
    [plain],
  ],
  ['the whole vault has a name', [{ vault_id: 'v1', prefix: '' }], [{ ...plain, prefix: '', name: 'Vault' }]],
  ['a shared vault is listed once', [whole, { ...whole, prefix: 'other' }], [whole]],
  ['no folder lies outside', [{ ...whole, prefix: 'a/../..' }, 'text', { prefix: 'a' }], []],
])('of shared folders, %s', async (_, spaces, expected) => {
  setVaultSettings(host.initOptions());
  host.files.write(path, JSON.stringify({ version: 1, spaces }));
  expect(await localSpaces()).toEqual(expected);
});

test('without a readable file nothing is shared', async () => {
  host.files.write(path, '{"spaces": [');
  expect(await localSpaces()).toEqual([]);
  host.files.remove(path);
  expect(await localSpaces()).toEqual([]);
});
