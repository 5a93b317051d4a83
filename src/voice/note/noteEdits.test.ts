/*
 * Pins the exact text that edits to a note leave behind, from sections that are split, grown or
 * replaced to moments, properties and action items. The edits take a whole note and return a new
 * one, so the cases compare full strings, with blank lines and line breaks included.
 */
import { expect, test } from 'vitest';
import { removeFrontmatterKey } from '../../shared/text/frontmatterText';
import { insertMoment } from '../../shared/text/insertMoment';
import { parseActionItem } from '../actionItems/parseActionItem';
import { quoteMoment } from './myNotes';
import { appendToSection, replaceSection, splitSections } from './sections';

test('only second-level headings outside the properties and fences open sections', () => {
  const text = '---\n## a\n...\n##b\n##   One  \n### sub\n```\n## c\n~~~\n## #d\n## Two';
  const { head, sections } = splitSections(text);
  expect(head).toBe('---\n## a\n...\n##b\n');
  // "## Two" ends the text without a line break, so its body start is capped at the text's length
  // and the body is empty.
  expect(sections.map(({ heading, bodyStart, end }) => [heading, text.slice(bodyStart, end)])).toEqual([
    ['One', '### sub\n```\n## c\n~~~\n## #d\n'],
    ['Two', ''],
  ]);
  expect(splitSections('---\n## never closed').sections).toEqual([]);
});

// A new section gets as many breaks before it as are missing for a blank line: two after "text",
// one after "text\n", none in an empty text. Windows line breaks are kept.
test.each([
  ['', '## N\n\nx\n\n'],
  ['text', 'text\n\n## N\n\nx\n\n'],
  ['text\n', 'text\n\n## N\n\nx\n\n'],
  ['## N', '## N\nx\n\n'],
  ['## N\n\nfirst\n\n\n## O\nstays', '## N\n\nfirst\nx\n\n## O\nstays'],
  ['## N\r\n\r\nfirst\r\n\r\n## O', '## N\r\n\r\nfirst\r\nx\r\n\r\n## O'],
])('a line is appended to a section of %j', (before, after) => {
  expect(appendToSection(before, 'N', 'x')).toBe(after);
});

test('a section replaced by blanks keeps one empty line', () => {
  // Blanks are trimmed away first, so only a single line break is written behind the heading's
  // own.
  expect(replaceSection('## N\nold\n## O', 'N', ' \n')).toBe('## N\n\n## O');
});

// Second 65 reads 1:05. A section made for the moment ends with one line break, while one that was
// there keeps the blank line behind it.
test.each([
  ['text\n\n\n', 'text\n\n## My notes\n\n> ★ Moment [1:05](orvu://voice/seek?t=65)\n'],
  ['## My notes\n', '## My notes\n\n> ★ Moment [1:05](orvu://voice/seek?t=65)\n\n'],
])('a moment is quoted into %j', (before, after) => {
  expect(quoteMoment(before, { t: 65, title: '' })).toBe(after);
});

/**
 * The moment below as it must be written: 12.4 and 1.6 become 12 and 2, quotes are escaped and the
 * line break in the title turns into a space.
 */
const item = '- {t: 12, d: 2, title: "a \\"b\\" c"}';

test.each([
  ['no key', 'k: 1', `k: 1\nmoments:\n  ${item}`],
  ['an empty list', 'moments: [ ]\nk: 1', `moments:\n  ${item}\nk: 1`],
  ['no value', 'moments: null', `moments:\n  ${item}`],
  ['a block list', 'moments:\n    - t: 1\n      d: 2\n\nk: 1', `moments:\n    - t: 1\n      d: 2\n    ${item}\n\nk: 1`],
  ['a list without indent', 'moments:\n- {t: 1}', `moments:\n- {t: 1}\n${item}`],
  [
    'a flow list',
    `moments: [{t: 1, title: "x}y"}, {t: 2, title: it's}, {t: 3, title: '}'}]`,
    `moments:\n  - {t: 1, title: "x}y"}\n  - {t: 2, title: it's}\n  - {t: 3, title: '}'}\n  ${item}`,
  ],
  ['a flow list over lines', 'moments: [\n  {t: 1},\n]\nk: 1', `moments:\n  - {t: 1}\n  ${item}\nk: 1`],
  ['one moment alone', 'moments:\n  t: 1\n  d: 2', `moments:\n  - t: 1\n    d: 2\n  ${item}`],
])('a moment joins %s', (_, before, after) => {
  const moment = { t: 12.4, d: 1.6, title: 'a "b"\nc' };
  // The last line looks like the property but stands in the body, so it must stay as it is.
  const note = (yaml: string) => `---\n${yaml}\n---\nmoments: text`;
  expect(insertMoment(note(before), moment)).toBe(note(after));
  expect(insertMoment(note(before).replaceAll('\n', '\r\n'), moment)).toBe(note(after).replaceAll('\n', '\r\n'));
});

test('a note without properties gets them, and one whose properties never close stays', () => {
  const moment = { t: 1, d: 0, title: '' };
  expect(insertMoment('text', moment)).toBe('---\nmoments:\n  - {t: 1, d: 0, title: ""}\n---\ntext');
  expect(insertMoment('---\nk: 1', moment)).toBe('---\nk: 1');
});

// None of these values is a list of moments alone, so the note comes back unchanged.
test.each(['the toast', '[12, {t: 1}]', '|\n  two\n  lines'])('moments that are %j are not written over', (value) => {
  const note = `---\nmoments: ${value}\n---\n`;
  expect(insertMoment(note, { t: 1, d: 0, title: '' })).toBe(note);
});

test('a property goes with the lines of its value, and nothing else does', () => {
  // "- b" has no indent but still belongs to the list, while "audiobook" only starts with the same
  // letters.
  const text = '---\naudio:\n  - a\n- b\naudiobook: 1\n---\naudio: text';
  expect(removeFrontmatterKey(text, 'audio')).toBe('---\naudiobook: 1\n---\naudio: text');
});

// Null stands for a line that gives no title: already linked, ticked, with another bullet, or
// empty but for the arrow.
test.each([
  ['  * [ ] Send the deck [12:03](orvu://voice/seek?t=723) →\r', 'Send the deck'],
  ['- [ ] Send the deck → [12:03](orvu://voice/seek?t=723)', 'Send the deck'],
  ['- [ ] Send → [[Send]]', null],
  ['- [x] Sent', null],
  ['+ [ ] Send', null],
  ['- [ ] →', null],
])('the action item %j is titled %j', (line, title) => {
  expect(parseActionItem(line)).toBe(title);
});
