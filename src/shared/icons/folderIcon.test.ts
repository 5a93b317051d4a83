/*
 * Checks how folder names become glyph names, against the real catalogue files. These are fetched
 * and provided before the tests run, because the lookups read them synchronously.
 */
import { expect, test } from 'vitest';
import { closestKey, folderIconFor, folderNameTokens } from './folderIcon';
import { folderIconWords } from './folderIconWords';
import { glyphMarkup, provideIconFiles } from './iconCatalogue';

const files = new Map<string, string>();
for (const name of ['icons.json', 'icon-tags-lu.json']) files.set(name, await (await fetch(`/${name}`)).text());
provideIconFiles({ readText: (name) => files.get(name) ?? '', imageUrl: (file) => file });

test.each([
  ['2) Work', ['work']],
  ['01Inbox', ['inbox']],
  ['HTMLDocs 2024', ['html', 'docs']],
  ['Café', ['caf']],
])('the words of “%s”', (name, tokens) => {
  expect(folderNameTokens(name)).toEqual(tokens);
});

// "folder-kanban" can come only from the word table, as the later guesses refuse folder glyphs.
// The table is tried for all words before "anchor" is looked up as a glyph.
test.each([
  ['01 - Inbox', 'inbox'],
  ['To Do', 'list-todo'],
  ['myRecipes', 'chef-hat'],
  ['Anchor projects', 'folder-kanban'],
  ['Boxes', 'boxes'],
  ['Batteries', 'battery'],
  ['Old cats', 'cat'],
  ['tv', null],
  ['2024', null],
])('the folder “%s” gets the icon %s', (name, icon) => {
  expect(folderIconFor(name)).toBe(icon);
});

test('search words are the last resort, and never give another folder', () => {
  expect(folderIconFor('Weather')).not.toBeNull();
  // Null passes too.
  expect(folderIconFor('Folders') ?? '').not.toMatch(/^folder/);
});

test('the closest key has the whole word first, and is short', () => {
  // "ccc", "cb" and "ca" have the word at 0; the shorter two remain, and "ca" sorts first.
  expect(closestKey('sun', { a: 'x sun', ccc: 'sun', cb: 'sun', ca: 'sun y', d: 'sunny' })).toBe('ca');
  // Position 4 is already past the limit.
  expect(closestKey('sun', { a: 'a b c d sun' })).toBeNull();
});

test('every glyph of the word table can be drawn', () => {
  expect([...folderIconWords.values()].filter((glyph) => !glyphMarkup('lu', glyph))).toEqual([]);
});
