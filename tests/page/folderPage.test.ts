import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { refreshTree } from '../../src/bridge/vaultTree';
import { dismissToast } from '../../src/shared/toast/toast';
import { folderSortOf, pinnedOf, pinPath } from '../../src/state/explorer/layoutEntries';
import { openText, startPage } from '../support/testPage';

let folders = 0;
let folder = '';

beforeAll(startPage);
beforeEach(async () => {
  host.reset();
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
  const opened = host.events.next('navigate');
  await userEvent.click(row('Compost.md'));
  expect(await opened).toEqual({ target: `${folder}/Compost.md`, kind: 'note' });
  await choose('Lists/Seeds.md', 'Unpin from this folder');
  expect(pinnedOf(folder)).toEqual([]);
});

test.each([
  ['Heap{Enter}', 'Heap'],
  ['Heap.md{Enter}', 'Heap'],
  ['Heap{Escape}', 'Compost'],
  ['a/b{Enter}', 'Compost'],
  ['.heap{Enter}', 'Compost'],
])('"Rename" takes %s in the row', async (keys, label) => {
  await choose('Compost.md', 'Rename');
  await expect.element(page.getByLabelText('Name', { exact: true })).toHaveFocus();
  await userEvent.keyboard(keys);
  await expect.poll(labels).toEqual(['Lists', label, 'New item']);
  expect(host.files.read(`${folder}/${label}.md`)).toBe('Compost.md');
});

test('the menus move, sort and delete', async () => {
  await choose('Compost.md', 'Move to…', `${folder}/Lists`);
  expect(host.files.exists(`${folder}/Lists/Compost.md`)).toBe(true);
  await choose('Lists', 'Sort', 'Manual');
  expect(folderSortOf(`${folder}/Lists`)).toEqual({ sort: 'manual' });
  await choose('Lists', 'Delete');
  await expect.element(page.getByText('Nothing in this folder yet.')).toBeVisible();
});
