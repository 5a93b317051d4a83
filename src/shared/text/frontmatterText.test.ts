/*
 * Runs whole note texts through the merge of seed and template and through the setting of one
 * property, and compares the exact text that comes out, line breaks included.
 */
import { expect, test } from 'vitest';
import { mergeSeedAndTemplate, setFrontmatterLine } from './frontmatterText';

// The seed's keys that the template lacks go in front of the template's own and take its line
// breaks. "- b" has no indent, yet stays with `tags`.
test.each([
  [
    'the template has the last word',
    '---\ntags: b\nstatus: x\n---\n',
    '---\ntags: a\n---\nBody',
    '---\nstatus: x\ntags: a\n---\nBody',
  ],
  [
    'a list stays with its key',
    '---\ntags:\n  - a\n- b\nk:\n  - c\n---\n',
    '---\nk: 1\n---\n',
    '---\ntags:\n  - a\n- b\nk: 1\n---\n',
  ],
  ['Windows line ends', '---\na: 1\n---\n', '---\r\nb: 2\r\n---\r\nBody', '---\r\na: 1\r\nb: 2\r\n---\r\nBody'],
  ['no key stands twice', '---\nk: 1\n---\n', '---\na: 1\n\nk: 2\n---\n', '---\na: 1\n\nk: 2\n---\n'],
  [
    'a note of nothing but properties goes on below them',
    '---\na: 1\n---\n',
    '---\nb: 2\n---',
    '---\na: 1\nb: 2\n---\n',
  ],
  ['also where the vault gives none', '', '---\r\nb: 2\r\n---', '---\r\nb: 2\r\n---\r\n'],
  ['a template without properties', '---\na: 1\n---\n', 'Body\n\na: no key', '---\na: 1\n---\nBody\n\na: no key'],
])('seed and template are merged: %s', (_, seed, template, expected) => {
  expect(mergeSeedAndTemplate(seed, template)).toBe(expected);
});

// The boolean is `replace`. With it, the old value's list line goes along with its key; a new key
// becomes the first.
test.each([
  ['Body', false, '---\nk: new\n---\nBody'],
  ['---\na: 1\n---\nk: text', false, '---\nk: new\na: 1\n---\nk: text'],
  ['---\nk: old\n---\n', false, '---\nk: old\n---\n'],
  ['---\na: 1\nk:\n  - old\nb: 2\n---\n', true, '---\na: 1\nk: new\nb: 2\n---\n'],
])('a property is set in %j', (text, replace, expected) => {
  expect(setFrontmatterLine(text, 'k', 'new', replace)).toBe(expected);
});
