import '../../src/design/sheets/app.css';
import { h, render } from 'preact';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { addedItems } from '../../src/components/fileMenus/addedItems';
import { NoteTop } from '../../src/components/noteHeader/NoteTop';
import { openShareFor } from '../../src/live/sharing/SharePopover';
import { missingKeyText } from '../../src/live/sharing/sharingKey';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { closeOverlays } from '../../src/shell/overlays';
import { loadAccount } from '../../src/state/account';
import { remoteSpaces } from '../../src/state/sharing/sharedFolders';
import { sharedFolderFiles } from '../support/sharedFolderFiles';
import { startPageAs } from '../support/testPage';

const button = (name: string) => page.getByRole('button', { name, exact: true });
const sees = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();
const toasted = (text: string) => expect.poll(() => currentToast.value?.text).toBe(text);

async function invite(text: string): Promise<void> {
  await userEvent.fill(page.getByLabelText('Add people by email'), text);
  await button('Invite').click();
}

beforeAll(async () => {
  for (const [path, text] of [...sharedFolderFiles, ['shared/Plan.md', 'a'], ['Own.md', 'b']] as const)
    host.files.write(path, text);
  startPageAs('first');
  await vi.waitUntil(() => remoteSpaces.value.length > 0);
  await import('../../src/live/sharing/SharePanel');
});

beforeEach(() => {
  closeOverlays();
  dismissToast();
});

test('a note in a shared folder shows its people and their keys', async () => {
  openShareFor('shared/Plan.md');
  for (const text of ['Plan', 'Inside “Team”, shared at shared.', 'Encrypted for 2 people', 'Ines (you)'])
    await sees(text);
  await button('Verify keys').click();
  await sees('No key yet');
  const fingerprints = page.getByText(/^([\da-f]{4} ){4}[\da-f]{4}$/).elements();
  expect(new Set(fingerprints.map((element) => element.textContent)).size).toBe(2);
});

test.each([
  ['shared', 'a@b.example, Nobody', 'Not an email address: nobody'],
  ['shared', 'a@b.example', 'spaceInvite is unavailable on mobile'],
  ['Own.md', 'a@b.example', missingKeyText],
])('inviting to %s with "%s" says why it ends, and keeps the text', async (path, text, reason) => {
  openShareFor(path);
  await invite(text);
  await sees(reason);
  await expect.element(button('Invite')).toBeEnabled();
  await expect.element(page.getByLabelText('Add people by email')).toHaveValue(text);
});

test.each([
  ['Own', '.orvu-note-cta'],
  ['shared/Plan', '.orvu-note-top'],
])('the header of %s has one Share button, in %s', async (name, parent) => {
  const place = document.body.appendChild(document.createElement('div'));
  render(h(NoteTop, { path: `${name}.md`, isDir: false }), place);
  expect(button('Share').element().parentElement?.matches(parent)).toBe(true);
  await button('Share').click();
  await expect.element(page.getByTitle(`${name}.md`)).toBeVisible();
  render(null, place);
});

test('what holds a shared folder is not shared again', async () => {
  openShareFor('');
  await invite('a@b.example');
  await toasted('“Team” is already shared. Manage that share instead.');
});

test.each([
  ['Make owner', 'spaceTransfer is unavailable on mobile'],
  ['Remove', missingKeyText],
])('"%s" asks first and tells that it was refused', async (label, reason) => {
  openShareFor('shared');
  await button('Access for Tomas').click();
  await page.getByRole('menuitem', { name: label }).click();
  await button(label).click();
  await toasted(reason);
  await sees('Ines (you)');
});

test('the menu of a shared folder stops sharing, or says that it could not', async () => {
  const entries = (path: string) =>
    addedItems('sharing', path).flatMap((entry) => (entry !== 'sep' && 'label' in entry ? [entry] : []));
  expect(['Own.md', 'shared/Plan.md', 'shared'].map((path) => entries(path).map(({ label }) => label))).toEqual([
    ['Share…'],
    ['Manage sharing…'],
    ['Manage sharing…', 'Stop sharing'],
  ]);
  entries('shared')[1]?.run?.();
  await sees('Stop sharing “Team”?');
  await button('Stop sharing').click();
  await toasted('spaceStop is unavailable on mobile');
});

test('a web link ends in a line that says why there is none', async () => {
  openShareFor('Own.md');
  await button('Web link').click();
  await page.getByLabelText('Share to web').click();
  await button('Publish link').click();
  await sees('webLinkCreate is unavailable on mobile');
  await button('Cancel').click();
  await expect.element(page.getByLabelText('Share to web')).not.toBeChecked();
});

test.each([
  [{ mail: 1 }, '1 email account'],
  [{ vaults: 2, prefs: 1 }, '2 vault connections and your preferences'],
  [{ mail: 2, vaults: 1, prefs: 4 }, '2 email accounts, 1 vault connection and your preferences'],
  [{ mail: 0 }, null],
])('a restore of %j is told', async (report, parts) => {
  await host.push('backupRestored', report);
  expect(currentToast.value?.text ?? null).toBe(parts && `Restored ${parts} from your orvu account.`);
});

test('people who could not be loaded are not waited for without a word', async () => {
  remoteSpaces.value = [];
  host.fail('host.spacesRemote', 'network: no route');
  openShareFor('shared');
  await expect.element(page.getByText("can't be reached")).toBeVisible();
  host.reset();
  dispatchEvent(new Event('focus'));
  await sees('Ines (you)');
  await expect.element(page.getByText("can't be reached")).not.toBeInTheDocument();
});

test('a server without sharing, and being signed out, each have their card', async () => {
  host.fail('host.spacesRemote', 'http_404: no such route');
  openShareFor('shared');
  await sees("Sharing isn't available on this server yet.");
  host.answer('host.accountMe', () => null);
  await loadAccount();
  await button('Sign in').click();
  await expect.element(page.getByText("You can't sign in from here.", { exact: false })).toBeVisible();
});
