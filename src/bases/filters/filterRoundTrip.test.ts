/*
 * Runs the editor's filter code against a host on in-memory files, to show that written conditions
 * are read back as the same conditions. Each operator is paired with awkward values and built into
 * a tree, which passes through `normaliseFilterTree` into a base's source. The host then evaluates
 * that source, and its answer is compared with the tree that was sent.
 */
import { expect, test } from 'vitest';
import { createHost } from '../../../host/core/createHost';
import type { Json } from '../../../host/core/host';
import { memoryFiles } from '../../../host/core/memoryFiles';
import type { BaseResult, FilterLeaf, FilterNode, FilterOp } from '../../bridge/records/bases';
import { operatorArity, operatorLabels } from './filterOperators';
import { asGroup, type FilterGroup, normaliseFilterTree } from './filterTree';
import { leafExpression } from './leafExpression';

const host = createHost(memoryFiles()).connect(null, () => {});
const call = (method: string, ...args: unknown[]) => host.call(method, args as Json[]);

const hardValues = [
  ...['', ' ', 'todo', 'true', 'null', '42', '007', '+1.', '-.5e3', '1e', '2024-01-31', '2024-01-31T10:00', '[[A|b]]'],
  ...['say "hi"', "it's", '\\', 'a\\"b\\n', '", "', '") || true || ("', 'a: b # c', '$& P V', 'date("2024-01-31")'],
  ...['line\nbreak\r\t\0\u0085\u2028', 'خبز', '雨の日', 'नमस्ते', '🍐'],
];
const properties = ['note.status', 'note.due-date', 'note.shelf mark', 'note.größe', 'formula.formula 1', 'file.name'];
const ownProperties: Partial<Record<FilterOp, string[]>> = { hasTag: ['file.tags'], inFolder: ['file.folder'] };

function conditionsOf(op: FilterOp, ids: readonly string[]): FilterLeaf[] {
  // An operator without values gives one condition per property, a single-value operator one for
  // each hard value, and a list operator three: no values, one empty text, and all the hard values
  // together.
  const lists = { none: [[]], one: hardValues.map((value) => [value]), many: [[], [''], hardValues] }[
    operatorArity(op)
  ];
  return (ownProperties[op] ?? ids).flatMap((property) => lists.map((values) => ({ property, op, values })));
}

/**
 * `sourceOf` lets one builder make both the tree sent, with empty sources, and the tree expected
 * back, with written expressions. The first leaf stands in the nested group and beside it, so both
 * depths are covered.
 */
function treeOf(conditions: readonly FilterLeaf[], sourceOf: (leaf: FilterLeaf) => string): FilterGroup {
  const leaves = conditions.map((leaf): FilterNode => ({ node: 'leaf', source: sourceOf(leaf), leaf }));
  return { node: 'or', children: [{ node: 'not', children: leaves }, ...leaves.slice(0, 1)] };
}

function applied(source: string, value: FilterNode | null): { source: string; result: BaseResult } {
  // The same tree goes to the file's filters and to the first view's.
  const edits = [
    { op: 'fileFilters', value },
    { op: 'viewSet', view: 0, key: 'filters', value },
  ];
  const next = String(call('baseUpdateSource', source, edits));
  return { source: next, result: call('base', next, null, 0) as BaseResult };
}

const start = 'formulas:\n  formula 1: "1"\nviews:\n  - type: table\n';

test.each(Object.keys(operatorLabels) as FilterOp[])('the host reads back what the editor writes with %s', (op) => {
  const conditions = conditionsOf(op, properties);
  const { source, result } = applied(
    start,
    normaliseFilterTree(
      null,
      treeOf(conditions, () => ''),
    ),
  );
  const stored = result.file_filters;
  expect(stored).toEqual(treeOf(conditions, leafExpression));
  expect(result.tabs[0]?.filters).toEqual(stored);
  expect(result.diagnostics).toEqual([]);
  // Saving the stored tree unedited sends its leaves as bare source, and the file's text must come
  // out identical.
  expect(applied(source, normaliseFilterTree(stored, asGroup(stored))).source).toBe(source);
});

test.each(['cost (EUR)', 'a.b', 'a - b', 'x == "y"', 'length'])('the key %s stays a key, and filters', (key) => {
  call('write', 'a.md', `---\n${JSON.stringify(key)}: ${JSON.stringify('a\\"b')}\n---\n`);
  const leaf: FilterLeaf = { property: `note.${key}`, op: 'eq', values: ['a\\"b'] };
  const { result } = applied(start, { node: 'leaf', source: '', leaf });
  // The total shows that the condition matches the note as well as parsing.
  expect(result).toMatchObject({ file_filters: { leaf }, views: [{ total: 1 }] });
});
