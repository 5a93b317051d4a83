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

test.each([
  ['note.project == "Roof"', 'note.project == "New roof"'],
  ['!["Roof", "Wall"].contains(project)', '!["New roof", "Wall"].contains(note.project)'],
  ['project.contains("[[Roof]]")', 'note.project.contains("[[New roof]]")'],
  ['file.links.contains("Roof")', 'file.links.contains("New roof")'],
  ['file.hasLink("Roof") && !file.hasLink("Hat")', 'file.hasLink("New roof") && !file.hasLink("Hat")'],
  ['note.kind == "Roof"', 'note.kind == "Roof"'],
  ['note.name == "Roof"', 'note.name == "Roof"'],
])('when a note is renamed, the condition %s becomes %s', (before, after) => {
  const page = openVault();
  const tiles = '---\nproject: ["[[Roof]]"]\nkind: "[[Roof]]"\nname: New roof\n---\n';
  const texts = { 'Roof.md': '', 'Tiles.md': tiles, 'Hat.md': '---\nkind: Roof\nname: Roof\n---\n' };
  for (const [path, text] of Object.entries(texts)) page.call('write', [path, text]);
  page.call('write', ['All.base', `views:\n  - type: table\n    filters: '${before}'\n`]);
  page.call('movePath', ['Roof.md', 'New roof.md']);
  expect(page.call('readText', ['All.base'])).toContain(after);
});

test.each([
  ['file.name.contains("Trip")', 'file.name.contains("Trip")'],
  ['!file.name.contains("Trip")', '!file.name.contains("Trip")'],
  ['file.name.startsWith("Trip")', 'file.name.startsWith("Trip")'],
  ['note.topic.contains("Trip")', 'note.topic.contains("Trip")'],
  ['note.status == "Trip"', 'note.status == "Trip"'],
  ['file.inFolder("Trip")', 'file.inFolder("Trip")'],
  ['note.project.contains("[[Trip]]")', 'note.project.contains("[[Lake]]")'],
  ['note.unused.contains("[[Trip]]")', 'note.unused.contains("[[Lake]]")'],
  ['note.reading list.contains("Trip")', 'note.reading list.contains("Lake")'],
  ['file.name == "Trip"', 'file.name == "Lake"'],
])('words stay and names follow when a note is renamed: %s becomes %s', (before, after) => {
  const page = openVault();
  const texts = {
    'Trip.md': '',
    'Trip to Rome.md': '---\ntopic: Trip to Rome\nproject: "[[Trip to Rome]]"\n---\n',
    'Log.md': '---\ntopic: "[[Trip]]"\nproject: "[[Trip]]"\nreading list: ["[[Trip]]"]\n---\n',
    'Task.md': '---\nstatus: Lake\n---\n',
    'Trip/2025/Day 1.md': '',
    'Lake/Swim.md': '',
  };
  for (const [path, text] of Object.entries(texts)) page.call('write', [path, text]);
  page.call('write', ['All.base', `views:\n  - type: table\n    filters: '${before}'\n`]);
  page.call('movePath', ['Trip.md', 'Lake.md']);
  expect(page.call('readText', ['All.base'])).toContain(after);
});

test('a folder may get a name with quotes and signs in it', () => {
  const page = openVault();
  page.call('movePath', ['Books', 'a: "b" #1']);
  const { diagnostics, views } = page.call('base', ['Shelf.base', null, 0]) as BaseResult;
  expect([diagnostics, views[0]?.rows.map(({ path }) => path)]).toEqual([[], ['a: "b" #1/B.md']]);
});
