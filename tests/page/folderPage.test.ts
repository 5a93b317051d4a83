/*
 * Tries the page of a folder in a real browser: its rows, pins, right-click menus, renaming and
 * the making of new items. Before each test the host is reset and a fresh folder is written and
 * opened, and the helpers find their rows through the shared variable for that folder. A test then
 * acts by mouse and keyboard, and looks for the outcome in the rows, in the host's files or in the
 * stored layout.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { refreshTree } from '../../src/bridge/vaultTree';
import { dismissToast } from '../../src/shared/toast/toast';
import { folderSortOf, pinnedOf, pinPath } from '../../src/state/explorer/layoutEntries';
import { openText, startPage, textbox } from '../support/testPage';

let folders = 0;
let folder = '';

beforeAll(startPage);
beforeEach(async () => {
  host.reset();
  // A new name for each test, "Garden 1", then "Garden 2", so that layout entries kept under an
  // earlier folder's path do not count for this one.
  folder = `Garden ${++folders}`;
  for (const name of [`${folder}.md`, 'Compost.md', 'Lists/Seeds.md']) host.files.write(`${folder}/${name}`, name);
  refreshTree();
  await openText(folder, 'folder');
});

const row = (name: string) => page.getByTitle(`${folder}/${name}`, { exact: true });
const labels = () => [...document.querySelectorAll('.orvu-items .orvu-row-label')].map((label) => label.textContent);

async function choose(name: string, ...entries: string[]): Promise<void> {
  dismissToast();
  await userEvent.click(row(name), { button: 'right' });
  // Each further entry is looked for after the one before was clicked, so 'Sort', 'Manual' walks
  // from the menu into its submenu.
  for (const entry of entries) {
    const item = page.getByRole('menu').getByText(entry, { exact: true });
    await expect.element(item).toBeVisible();
    // As a finger does it: a mouse would first hover, and a long submenu then covers its own entry.
    item.element().closest('button')?.click();
  }
}

test('pins and items stand under the note, and open', async () => {
  pinPath(folder, `${folder}/Lists/Seeds.md`);
  await expect.poll(labels).toEqual(['Seeds', 'Lists', 'Compost', 'New item']);
  // Asked for before the click, since the event could otherwise pass before anybody waits for it.
  const opened = host.events.next('navigate');
  await userEvent.click(row('Compost.md'));
  expect(await opened).toEqual({ target: `${folder}/Compost.md`, kind: 'note' });
  await choose('Lists/Seeds.md', 'Unpin from this folder');
  expect(pinnedOf(folder)).toEqual([]);
});

const nameField = () => page.getByLabelText('Name', { exact: true });

async function typeName(keys: string): Promise<void> {
  // The keys are to replace the old name, so they must wait until it is selected.
  await expect.poll(() => getSelection()?.toString()).not.toBe('');
  await userEvent.keyboard(keys);
}

// The ending is kept whether it is typed or not: "Summer.1" for bed.rows.webp gives Summer.1.webp.
// A folder has no ending to keep, so "Old.lists" stays as typed.
test.each([
  ['Compost.md', 'Heap{Enter}', 'Heap.md'],
  ['Compost.md', 'Heap.md{Enter}', 'Heap.md'],
  ['Compost.md', 'Heap{Escape}', 'Compost.md'],
  ['bed.rows.webp', 'Summer.1{Enter}', 'Summer.1.webp'],
  ['Lists', 'Old.lists{Enter}', 'Old.lists'],
])('"Rename" of %s takes %s', async (name, keys, renamed) => {
  host.files.write(`${folder}/bed.rows.webp`, 'picture');
  refreshTree();
  await choose(name, 'Rename');
  await typeName(keys);
  await expect.element(row(renamed)).toBeVisible();
  expect(host.files.exists(`${folder}/${renamed}`)).toBe(true);
});

test.each(['a/b', '.heap', 'Seeds'])('a name that can not be, "%s", stays to be mended', async (name) => {
  // The Seeds.md of the set-up lies in Lists and would not clash with a name here.
  host.files.write(`${folder}/Seeds.md`, 'Seeds');
  await choose('Compost.md', 'Rename');
  await typeName(`${name}{Enter}`);
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(nameField()).toHaveValue(name);
  // Selects the refused name first, so that "Heap" takes its place. This works only while the
  // field still has the focus after the refusal.
  await userEvent.keyboard('{Control>}a{/Control}Heap{Enter}');
  await expect.element(nameField()).not.toBeInTheDocument();
});

test('a new item opens at once, and what is typed next goes into it, also where the host mounts it twice', async () => {
  const opened = host.events.next('navigate');
  await userEvent.click(page.getByText('New item'));
  const path = `${folder}/Untitled.md`;
  expect(await opened).toEqual({ target: path, kind: 'note' });
  await openText(path);
  await openText(path);
  await expect.element(textbox()).toHaveFocus();
  const written = host.written(path);
  await userEvent.keyboard('Worms');
  expect(await written).toBe('Worms');
});

test('the menus move, sort and delete', async () => {
  // Compost.md goes into Lists first, so that deleting Lists at the end leaves the page without
  // items.
  await choose('Compost.md', 'Move to…', `${folder}/Lists`);
  expect(host.files.exists(`${folder}/Lists/Compost.md`)).toBe(true);
  await choose('Lists', 'Sort', 'Manual');
  expect(folderSortOf(`${folder}/Lists`)).toEqual({ sort: 'manual' });
  await choose('Lists', 'Delete');
  await expect.element(page.getByText('Nothing in this folder yet.')).toBeVisible();
});
