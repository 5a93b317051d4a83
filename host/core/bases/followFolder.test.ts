import { expect, test } from 'vitest';
import type { BaseResult } from '../../../src/bridge/records/bases';
import { createHost } from '../createHost';
import { memoryFiles } from '../memoryFiles';

const shelf = (folder: string, old: string) => `# mine
filters:
  and:
    - file.inFolder("${folder}")  # all
    - note.text != "Books"
views:
  - type: table
    name: Books
    filters: file.folder == "Booksellers" || !file.inFolder("${old}")
`;

function openVault() {
  const page = createHost(memoryFiles()).connect(null, () => {});
  const texts = { 'Books/Old/A.md': '', 'Books/B.md': '', 'Bo/C.md': '', 'Broken.base': 'views: [' };
  for (const [path, text] of Object.entries(texts)) page.call('write', [path, text]);
  page.call('write', ['Shelf.base', shelf('Books', 'Books/Old')]);
  return page;
}

test.each([
  ['Books', 'Library', shelf('Library', 'Library/Old')],
  ['Books/Old', 'Attic', shelf('Books', 'Attic')],
  ['Bo', 'Other', shelf('Books', 'Books/Old')],
])('the filters of saved views follow the folder %s to %s', (from, to, after) => {
  const page = openVault();
  page.call('movePath', [from, to]);
  expect(page.call('readText', ['Shelf.base'])).toBe(after);
});

test('a folder may get a name with quotes and signs in it', () => {
  const page = openVault();
  page.call('movePath', ['Books', 'a: "b" #1']);
  const { diagnostics, views } = page.call('base', ['Shelf.base', null, 0]) as BaseResult;
  expect([diagnostics, views[0]?.rows.map(({ path }) => path)]).toEqual([[], ['a: "b" #1/B.md']]);
});
