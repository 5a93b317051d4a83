/*
 * Pins down the pure functions behind the filter editor, without a host. The small builders make
 * the three sorts of leaf that matter: a condition with no source yet, one with both source and
 * condition, and a source that has no structured condition. The cases then follow an edit through
 * its steps: writing text, changing property, editing lines or a path, and reducing the tree to
 * what is sent.
 */
import { expect, test } from 'vitest';
import type { FilterLeaf, FilterNode, FilterOp } from '../../bridge/records/bases';
import { moveItem } from '../../shared/moveItem';
import { applyLeafLines, leafLines } from './filterLines';
import { coerceLeaf } from './filterOperators';
import { andLeaves, countFilterLeaves, editFilterAt, type FilterGroup, normaliseFilterTree } from './filterTree';
import { leafExpression } from './leafExpression';

const condition = (op: FilterOp, ...values: string[]): FilterLeaf => ({ property: 'note.a', op, values });
const built: FilterNode = { node: 'leaf', source: '', leaf: condition('eq', 'x') };
const stored: FilterNode = { node: 'leaf', source: 'note.a > 1', leaf: condition('gt', '1') };
const written = (source: string): FilterNode => ({ node: 'leaf', source, leaf: null });
const group = (node: FilterGroup['node'], ...children: FilterNode[]): FilterGroup => ({ node, children });

test.each([
  [condition('eq', '-1.5e3'), 'note.a == -1.5e3'],
  [condition('ne', '42abc'), 'note.a != "42abc"'],
  [condition('le', '2024-01-31'), 'note.a <= date("2024-01-31")'],
  [condition('notContains'), '!note.a.contains("")'],
  [condition('noneOf', '1', 'b"'), '![1, "b\\""].contains(note.a)'],
  [condition('hasTag', '2024'), 'file.hasTag("2024")'],
])('a condition is written as text: %j', (leaf, text) => {
  expect(leafExpression(leaf)).toBe(text);
});

// The start is `anyOf` with 1 and 2. A select offers `anyOf` and keeps both; a number falls back
// to its first operator, `eq`, which takes one value; a date does the same but blanks the 1, as it
// is no ISO day.
test.each([
  ['note.b', 'select', 'anyOf', ['1', '2']],
  ['note.b', 'number', 'eq', ['1']],
  ['note.b', 'date', 'eq', ['']],
  ['note.b', 'checkbox', 'checked', []],
  ['file.tags', null, 'hasTag', ['1']],
  ['file.folder', null, 'inFolder', ['1']],
] as const)('a condition moved to %s (%s) keeps what fits', (property, type, op, values) => {
  expect(coerceLeaf(condition('anyOf', '1', '2'), property, type)).toEqual({ property, op, values });
});

test('edited lines keep untouched conditions and nested groups', () => {
  const nested = group('or', stored);
  const tree = group('and', nested, built);
  expect(applyLeafLines(tree, leafLines(tree))).toBe(tree);
  // Trimming takes off the carriage return, and the blank line is dropped. `b` matches no known
  // leaf and becomes bare source, while the last line equals the text of `built` and gets that
  // leaf back. The nested group moves behind the leaves.
  expect(applyLeafLines(tree, ' b \r\n\nnote.a == "x"')).toEqual(group('and', written('b'), built, nested));
});

test('an edit at a path changes that node only', () => {
  const tree = group('and', built, group('or', stored, built));
  expect(editFilterAt(tree, [1, 0], () => null)).toEqual(group('and', built, group('or', built)));
  // Removing the root, stepping into a leaf and naming a missing child are all refused by
  // returning the same object, hence `toBe`.
  for (const path of [[], [0, 0], [5]]) expect(editFilterAt(tree, path, () => null)).toBe(tree);
  expect(countFilterLeaves(tree)).toBe(3);
  // The "or" group is passed over, and `b` has no structured condition, so one leaf remains.
  expect(andLeaves(group('and', tree, written('b')))).toEqual([condition('eq', 'x')]);
});

// In the second case the empty group is pruned away, so the tree counts as unchanged and goes back
// as the lone leaf it was, not in an "and" group.
test.each([
  ['only empty groups', null, group('and', group('or', group('not'))), null],
  ['nothing changed', stored, group('and', stored, group('or')), written('note.a > 1')],
  ['all removed', stored, group('and'), null],
  ['one added', stored, group('and', stored, built), group('and', written('note.a > 1'), built)],
])('the tree to send: %s', (_, before, edited, sent) => {
  expect(normaliseFilterTree(before, edited)).toEqual(sent);
});

// The target is a gap counted before the item is taken out: moving 0 to 2 puts `a` before `c`, and
// 3 is the end. An index out of range changes nothing.
test.each([
  [0, 3, 'bca'],
  [2, 0, 'cab'],
  [0, 2, 'bac'],
  [1, 1, 'abc'],
  [-1, 0, 'abc'],
  [0, 4, 'abc'],
])('moving item %i before %i', (from, to, moved) => {
  expect(moveItem([...'abc'], from, to).join('')).toBe(moved);
});
