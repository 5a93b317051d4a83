/*
 * Checks what base views make of their data: the columns of a board and the value each one writes,
 * the defaults that filter conditions give a new note, and the months that dates fall into. The
 * board tests build their input with `group`, where the numbers are the rows of a group.
 */
import { expect, test } from 'vitest';
import '../../tests/support/pageHost';
import type { BaseCell, FilterLeaf } from '../bridge/records/bases';
import { boardColumns } from './board/boardColumns';
import { cellText } from './cells/cellText';
import type { DisplayGroup } from './kinds/displayGroups';
import { monthBuckets } from './kinds/monthBuckets';
import { filterDefaults } from './newNoteProperties';

const group = (key: BaseCell, ...rows: number[]): DisplayGroup => ({
  label: key === null ? 'None' : cellText(key),
  key,
  rows,
  count: rows.length,
  summaries: [],
});

// Each column reads as label, colon, rows, so an empty one ends at the colon. The number 1 and the
// text '1' share the label "1", hence one column `1:0,1`.
test.each([
  ['groups, then unused options, then "None"', [group(null, 0), group('b', 1)], null, false, 'b:1 a: None:0'],
  ['placed labels first, also unknown ones', [group(null, 0), group('b', 1)], ['None', 'x'], false, 'None:0 x: b:1 a:'],
  ['no empty ones when they are hidden', [group('b', 1)], ['x'], true, 'b:1'],
  ['one column for groups that read the same', [group(1, 0), group('1', 1)], null, true, '1:0,1'],
])('a board shows %s', (_, groups, order, hideEmpty, expected) => {
  const columns = boardColumns(groups, order, ['a', 'b'], hideEmpty);
  expect(columns.map(({ label, rows }) => `${label}:${rows}`).join(' ')).toBe(expected);
});

// The label is the key as text, and placing it makes the column exist without cards. Label "4"
// yields the number 4 under 'number' but a text under 'select'. Without a type the other keys
// decide: beside true, "false" becomes a boolean.
test.each([
  ['a tick, as the others are', [group(true, 0)], null, false],
  ['a number, as it is declared', [group(null, 0)], 'number', 4],
  ['a text, as it is declared', [group(null, 0)], 'select', '4'],
  ['a text among texts', [group('3', 0)], null, '4'],
] as const)('a column without cards writes %s', (_, groups, type, key) => {
  const label = String(key);
  expect(boardColumns(groups, [label], [], false, type).find((column) => column.label === label)?.key).toBe(key);
});

// ' 3 ' is trimmed to a number, while '007' stays text because a number would lose its zeros. A
// `ne` condition names no value to take, and the tag given twice appears once.
test('a new note takes folder, values and tags from the conditions', () => {
  const leaf = (property: string, op: FilterLeaf['op'], ...values: string[]) => ({ property, op, values });
  const defaults = filterDefaults([
    leaf('file.folder', 'inFolder', '/projects/'),
    leaf('note.count', 'eq', ' 3 '),
    leaf('note.code', 'eq', '007'),
    leaf('note.empty', 'eq', ''),
    leaf('note.other', 'ne', 'x'),
    leaf('note.done', 'checked'),
    leaf('file.tags', 'hasTag', '#work'),
    leaf('file.tags', 'hasTag', 'work'),
  ]);
  const properties = { count: 3, code: '007', empty: '', done: true, tags: ['work'] };
  expect(defaults).toEqual({ folder: 'projects', properties });
});

test('months are sorted, and hold only real days', () => {
  // Rows 2 to 4 drop out: one date lacks its zeros, one day does not exist, one is null. Rows 0
  // and 5 share a day.
  const dates = ['2024-02-29', '2023-12-31', '2024-2-1', '2023-02-30', null, '2024-02-29'];
  expect(monthBuckets(dates, [...dates.keys()])).toEqual([
    { year: 2023, month: 12, days: new Map([[31, [1]]]) },
    { year: 2024, month: 2, days: new Map([[29, [0, 5]]]) },
  ]);
});
