import { expect, test } from 'vitest';
import { parse } from 'yaml';
import { byteOffsetToIndex } from './byteOffsets';
import { splitFrontmatter } from './frontmatterText';
import { linkTargetPath } from './linkText';
import { slugify } from './slugs';
import { yamlScalar } from './yamlScalar';

test.each([
  ['---\na: 1\n---\nbody', ['---\n', 'a: 1\n', '---\n', 'body']],
  ['---\r\na: 1\r\n---\r\nbody\r\n', ['---\r\n', 'a: 1\r\n', '---\r\n', 'body\r\n']],
  ['---\n---', ['---\n', '', '---', '']],
  ['\uFEFF---\na: "\n ---"\n--- \t\n\nb', ['\uFEFF---\n', 'a: "\n ---"\n', '--- \t\n', '\nb']],
  ['---\na: 1', null],
  ['---', null],
  ['----\n---\n', null],
  ['--- \n---\n', null],
  ['\n---\n---\n', null],
])('properties and body of %j', (text, parts) => {
  const note = splitFrontmatter(text);
  expect(note && [note.open, note.yaml, note.close, note.body]).toEqual(parts);
});

test.each(['Team sync', 'a-b', '3 beds', "it's", '2026-10-14x'])('"%s" is written into properties as it is', (text) => {
  expect(yamlScalar(text)).toBe(text);
});

test.each([
  '',
  ' a',
  'a ',
  'yes',
  'Null',
  '~',
  '12.5',
  '+7',
  '1e5',
  '.5',
  '.inf',
  '0x1F',
  '0b1',
  '1_000',
  'y',
  'a: b',
  'a #b',
  '#a',
  '-a',
  '[[a]]',
  '"a"',
  'a\nb',
  '- 🌱\\',
])('%j is quoted in properties, and read back as the same text', (text) => {
  expect(yamlScalar(text)).toBe(JSON.stringify(text));
  expect(parse(`key: ${yamlScalar(text)}`)).toEqual({ key: text });
});

test.each([
  ['añb', 3, 2],
  ['añb', 2, 2],
  ['añb', 100, 3],
  ['añb', -1, 0],
  ['€🌱b', 7, 3],
  ['€🌱b', 4, 3],
])('in "%s", %d bytes end at %d', (text, bytes, index) => {
  expect(byteOffsetToIndex(text, bytes)).toBe(index);
});

test.each([
  [' [[Projects/Plan#Goals|the plan]] ', 'Projects/Plan.md'],
  ['page.html', 'page.html'],
  ['Notes.MD', 'Notes.MD.md'],
  ['a|b#c', 'a.md'],
])('a missing note linked as "%s" would be made at "%s"', (link, path) => {
  expect(linkTargetPath(link)).toBe(path);
});

test('slugs keep plain letters and digits', () => {
  expect(['Café Été 2026!', '---', 'Ines & Mira'].map(slugify)).toEqual(['cafe-ete-2026', '', 'ines-mira']);
});
