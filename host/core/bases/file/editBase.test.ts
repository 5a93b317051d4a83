import { expect, test } from 'vitest';
import type { BaseEditOp } from '../../../../src/bridge/records/bases';
import { createHost } from '../../createHost';
import { memoryFiles } from '../../memoryFiles';
import { editBase } from './editBase';

const first = `- type: table   # plain
    name: 'One' # first
    order:
      - file.name # who
      - note.a
    odd: { kept: 007 }`;
const second = `# the other
  - limit: 3
    name: Two
    order: [file.name]
    note: |
      # no comment`;
const source = `# Mine
filters: a > 1  # why
formulas:
  f: 1+1
views:
  ${first}
  ${second}

# The end
`;

const set = (view: number, key: string, value: unknown): BaseEditOp => ({ op: 'viewSet', view, key, value });
const leaf = (text: string) => ({ node: 'leaf', source: text, leaf: null }) as const;

test.each<[BaseEditOp, string, string]>([
  [{ op: 'viewRename', view: 0, name: 'a: b' }, "'One'", '"a: b"'],
  [set(0, 'order', ['note.a', 'file.name']), '- file.name # who\n      - note.a', '- note.a\n      - file.name # who'],
  [set(0, 'order', []), 'order:\n      - file.name # who\n      - note.a', '# who\n    order: []'],
  [set(1, 'order', ['file.name', 'note.b']), '[file.name]', '[file.name, note.b]'],
  [set(1, 'limit', null), 'limit: 3\n    ', ''],
  [set(0, 'summaries', [['note.a', 'Sum']]), '007 }', '007 }\n    summaries:\n      note.a: Sum'],
  [
    set(1, 'sort', [{ property: 'note.a', descending: true }]),
    'no comment',
    'no comment\n    sort:\n      - property: note.a\n        direction: DESC',
  ],
  [set(1, 'sort', []), '', ''],
  [{ op: 'viewAdd', after: 0, name: '12', type: 'list' }, '007 }', '007 }\n  - type: list\n    name: "12"'],
  [{ op: 'viewRemove', view: 0 }, `${first}\n  `, ''],
  [{ op: 'viewMove', view: 0, to: 1 }, `${first}\n  ${second}`, `${second}\n  ${first}`],
  [
    { op: 'displayName', id: 'note.a', value: 'A' },
    'no comment',
    'no comment\nproperties:\n  note.a:\n    displayName: A',
  ],
  [{ op: 'fileFilters', value: leaf('a > 1') }, '', ''],
  [
    { op: 'fileFilters', value: { node: 'or', children: [leaf('!b')] } },
    'filters: a > 1  # why',
    '# why\nfilters:\n  or:\n    - "!b"',
  ],
  [{ op: 'formulaSet', name: '__proto__', expr: '2' }, '1+1', '1+1\n  __proto__: "2"'],
  [{ op: 'formulaRemove', name: 'f' }, 'formulas:\n  f: 1+1\n', ''],
])('%j changes only its own lines', (edit, before, after) => {
  const expected = source.replace(before, after);
  const fromWindows = (text: string) => `\ufeff${text.replaceAll('\n', '\r\n')}`;
  expect(editBase(source, [edit])).toBe(expected);
  expect(editBase(fromWindows(source), [edit])).toBe(fromWindows(expected));
});

test.each([
  ['', 'views:\n  - type: list\n    name: A\n'],
  ['# soon', '# soon\nviews:\n  - type: list\n    name: A\n'],
  ['views:\nx: 1', 'views:\n  - type: list\n    name: A\nx: 1'],
  ['views: []\n', 'views:\n  - type: list\n    name: A\n'],
  ['views:\n- name: B\n  sort:\n', 'views:\n- name: B\n  sort:\n- type: list\n  name: A\n'],
  ['views: [{name: B}]\n', 'views: [{name: B}, {type: list, name: A}]\n'],
])('a view is added to %j', (before, after) => {
  expect(editBase(before, [{ op: 'viewAdd', after: null, name: 'A', type: 'list' }])).toBe(after);
});

test.each([
  ['a later edit fails', 'a.base', source, 'no view number 6'],
  ['the YAML is broken', 'a.base', 'views: [\n', "can't be read"],
  ['an alias would change too', 'a.base', 'views:\n  - &a\n    limit: 1\n  - *a\n', 'other parts'],
  ['it is a note', 'a.md', source, 'is no base'],
])('the file stays untouched when %s', (_, path, text, reason) => {
  const page = createHost(memoryFiles()).connect(null, () => {});
  page.call('write', [path, text]);
  const edits = [0, 5].map((view) => ({ op: 'viewSet', view, key: 'limit', value: 9 }));
  expect(() => page.call('baseUpdate', [path, edits])).toThrow(reason);
  expect(page.call('readText', [path])).toBe(text);
});
