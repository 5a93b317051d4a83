import type { FilterNode } from '../../../src/bridge/records/bases';
import { isTruthy } from './cellValues';
import type { Diagnostics } from './Diagnostics';
import { withBracketedKey } from './expressions/plainForms';
import type { Scope } from './expressions/Scope';
import type { FileRow } from './fileRows';

export type RowFilter = (row: FileRow) => boolean;

/** A filter tree as a test. An expression that can't be read lets no row in, not even from within a "not" group. */
export function rowFilter(
  node: FilterNode | null,
  scope: Scope,
  diagnostics: Diagnostics,
  isNegated = false,
): RowFilter {
  if (node?.node === 'leaf') {
    const text = withBracketedKey(node.source);
    const get = diagnostics.attempt(`The filter “${node.source}”`, node.source, () => scope.expression(text));
    return get ? (row) => isTruthy(get(row)) : () => isNegated;
  }
  if (!node?.children.length) return () => true;
  const tests = node.children.map((child) => rowFilter(child, scope, diagnostics, isNegated !== (node.node === 'not')));
  // The first child with this answer settles the group.
  const decisive = node.node !== 'and';
  const settled = node.node === 'or';
  return (row) => {
    for (const test of tests) if (test(row) === decisive) return settled;
    return !settled;
  };
}
