/*
 * Tries the choosing of icons in a real browser, from the search in the icon browser to the
 * picture a user uploads for the vault. Tests open the browser for a target, drive it by keyboard
 * and buttons, and read the result from the layout entries. Uploads go through answers that the
 * test host gives in place of a file dialog, and end in a toast or a request to crop. After each
 * test the overlays are closed and the host is reset.
 */
import { afterEach, beforeAll, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { bytesToBase64 } from '../../src/bridge/base64';
import { iconChoices, searchIcons } from '../../src/components/icons/iconChoices';
import { currentToast } from '../../src/shared/toast/toast';
import { closeOverlays, dismissOverlay } from '../../src/shell/overlays';
import { findTreeEntry } from '../../src/state/explorer/folderListing';
import { openIconPicker } from '../../src/state/explorer/iconPicker';
import { defaultIconOf, iconOf, setDefaultIcon, setIcon } from '../../src/state/explorer/layoutEntries';
import { treeIcon } from '../../src/state/explorer/treeIcon';
import { iconCropRequest, uploadVaultIcon } from '../../src/state/explorer/vaultIcon';
import { userState } from '../../src/state/userState';
import { startPage } from '../support/testPage';

beforeAll(() => {
  host.files.write('Recipes/Soup.md', '');
  host.files.write('Zzz/Nap.md', '');
  startPage();
  // The host of tests is slow to hand over the catalogues.
  iconChoices('all');
});

afterEach(() => {
  closeOverlays();
  host.reset();
});

const button = (name: string) => page.getByRole('button', { name, exact: true });

async function browse(target: string, title: string): Promise<void> {
  openIconPicker(target);
  await expect.element(page.getByRole('dialog', { name: title })).toBeVisible();
}

test('an icon is found, chosen, remembered once and removed', async () => {
  // Choosing the same icon twice shows that the list of recent icons does not take it in a second
  // time.
  for (const _ of ['first', 'again']) {
    await browse('Zzz/Nap.md', 'Icon for Nap.md');
    await userEvent.keyboard('anvil{Enter}');
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  }
  expect(iconOf('Zzz/Nap.md')).toBe('anvil');
  expect(userState().iconRecents).toEqual(['anvil']);
  await browse('Zzz/Nap.md', 'Icon for Nap.md');
  await button('Remove icon').click();
  expect(iconOf('Zzz/Nap.md')).toBeFalsy();
});

test('the keys reach the last of all icons, which few elements stand for', async () => {
  // The prefix "items:" aims at the icon for what lies in the folder, so the result is read with
  // defaultIconOf and not with iconOf.
  await browse('items:Zzz', 'Icon for items in Zzz');
  const last = iconChoices('all').at(-1);
  // The grid is as high as its whole list needs, though fewer than 400 cells are in the document.
  // Waiting for that height makes sure the full catalogue is there before End is pressed.
  await expect.poll(() => document.querySelector('.orvu-icon-grid')?.clientHeight).toBeGreaterThan(50_000);
  await userEvent.keyboard('{ArrowUp}{End}');
  await expect.element(button(last?.label ?? '')).toBeInViewport();
  expect(document.querySelectorAll('.orvu-icon-cell').length).toBeLessThan(400);
  await userEvent.keyboard('{Enter}');
  expect(defaultIconOf('Zzz')).toBe(last?.value);
});

test('a search without a match says so, and "back" closes the browser', async () => {
  await browse('items:', 'Icon for items in the vault');
  // Enter with nothing found must leave the browser open, or the message could not be seen.
  await userEvent.keyboard('qqqq{Enter}');
  await expect.element(page.getByText('No icon matches “qqqq”.')).toBeVisible();
  dismissOverlay();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('names come before search words', () => {
  const choices = Object.entries({ ant: 'bug', debug: '', humbug: '', bug: '', moth: 'ladybug' });
  const found = searchIcons(
    choices.map(([label, keywords]) => ({ value: label, label, keywords })),
    ' Bug',
  );
  // The query is trimmed and its case ignored. The exact name comes first, then names that contain
  // it in their listed order, then "ant" for its search word "bug". "moth" is missing, because
  // "ladybug" does not begin with the query.
  expect(found.map(({ label }) => label)).toEqual(['bug', 'debug', 'humbug', 'ant']);
});

test('entries are listed with their own icon, else with what their name or folder gives', () => {
  const listed = (path: string) => {
    const entry = findTreeEntry(path);
    return entry && treeIcon(entry, true);
  };
  // "Recipes" gets its hat from its name alone, while "Zzz" says nothing and falls back to the
  // plain open folder.
  expect(['Recipes', 'Zzz', 'Recipes/Soup.md'].map(listed)).toEqual(['chef-hat', 'folder-open', 'file-text']);
  setDefaultIcon('Recipes', 'soup');
  setIcon('Recipes', 'star');
  // The folder shows its own icon, and its default goes to the note inside it, not to the folder
  // itself.
  expect(['Recipes', 'Recipes/Soup.md'].map(listed)).toEqual(['star', 'soup']);
});

async function png(width: number, height: number): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d')?.fillRect(0, 0, 9, 9);
  // Without a type, convertToBlob gives a PNG.
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
}

function upload(name: string, content: Uint8Array | string): Promise<void> {
  // The two answers stand for the dialog and the reading of the file, so they must be set before
  // uploadVaultIcon runs. A string goes through btoa, which takes characters up to code 255.
  host.answer('host.pickImage', () => `/picked/${name}`);
  host.answer('host.readPickedFile', () => (typeof content === 'string' ? btoa(content) : bytesToBase64(content)));
  return uploadVaultIcon();
}

// One case for each reason to refuse: no ending, an ending not supported whatever its case,
// content that does not decode, and an SVG of 524,289 bytes, one more than 512 KB.
test.each([
  ['photo', 'x', 'orvu cannot use that file as an icon'],
  ['photo.BMP', 'x', 'orvu cannot use a .bmp file as an icon'],
  ['photo.png', 'x', 'That file is not an image orvu can read'],
  ['huge.svg', 'x'.repeat(512 * 1024 + 1), 'That SVG is larger than 512 KB — export it smaller first'],
])('%s is refused as the icon of the vault', async (name, content, message) => {
  await upload(name, content);
  expect(currentToast.value?.text).toBe(message);
  expect(host.files.exists('.orvu/icons')).toBe(false);
});

test('a refused write asks for no crop', async () => {
  host.fail('write', 'disk full', Number.POSITIVE_INFINITY);
  await upload('hut.png', await png(8, 8));
  // The toast and the crop request belong to the page and not to the host, so they can still be
  // read after this.
  host.reset();
  expect(currentToast.value?.text).toBe('Could not use that image: disk full');
  expect(iconCropRequest.value).toBeNull();
});

test('a large picture is stored smaller, and becomes the icon once its crop is saved', async () => {
  await upload('!!.png', await png(2000, 1000));
  const file = iconCropRequest.value?.file;
  // The stored name takes nothing from "!!.png", and the PNG has become a WebP.
  expect(file).toMatch(/^icon-[0-9a-f]{8}\.webp$/);
  expect(host.files.exists(`.orvu/icons/${file}`)).toBe(true);
  // Storing the file does not yet make it the icon: that waits for Save.
  expect(iconOf('')).toBeFalsy();
  await page.getByRole('application').click();
  await userEvent.keyboard('-+{Shift>}{ArrowRight}{ArrowDown}{/Shift}');
  await button('Save').click();
  expect(iconOf('')).toBe(`image:${file}#0.5475,0.525,0.95,2`);

  await browse('', 'Icon for the vault');
  await button('Adjust crop…').click();
  await button('Reset').click();
  await button('Save').click();
  // Reset brings the first three numbers back to 0.5, 0.5 and 1, while the file and the last
  // number stay.
  expect(iconOf('')).toBe(`image:${file}#0.5,0.5,1,2`);
});
