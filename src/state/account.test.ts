/*
 * Follows the account and the shared folders from the start of the page through a failing host to
 * a sign-out. The steps share module state, so each builds on the one before.
 */
import { expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { sharedFolderFiles } from '../../tests/support/sharedFolderFiles';
import { startPageAs } from '../../tests/support/testPage';
import { account, loadAccount, refreshAccountIfStale } from './account';
import { refreshSharing } from './sharing/refreshSharing';
import { remoteSpaces, sharingUnavailable } from './sharing/sharedFolders';

test('account and shared folders load at the start, and outlast a failing host', async () => {
  for (const [path, text] of sharedFolderFiles) host.files.write(path, text);
  startPageAs('first');
  await expect.poll(() => remoteSpaces.value).toMatchObject([{ id: 'team' }]);
  await refreshSharing();

  // Both loads still resolve, and the values from the start stay; only `sharingUnavailable` tells
  // of the failure.
  host.fail('host.accountMe', 'offline: no network');
  host.fail('host.spacesRemote', 'http_404: not here');
  await Promise.all([loadAccount(), refreshSharing()]);
  expect([account.value?.display_name, remoteSpaces.value.length, sharingUnavailable.value]).toEqual(['Ines', 1, true]);

  host.answer('host.accountMe', () => null);
  // The failed load left the time of the last good one alone, so within the hour the host isn't
  // asked; a maximum age of 0 makes it ask.
  await refreshAccountIfStale(3_600_000);
  expect(account.value).not.toBeNull();
  await refreshAccountIfStale(0);
  expect(account.value).toBeNull();
});
