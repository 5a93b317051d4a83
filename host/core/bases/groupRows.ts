import type { BaseCell } from '../../../src/bridge/records/bases';
import { compareKeys, identityOf, isEmpty, isList, sortKeys, textOf } from './cellValues';

export interface RowGroup {
  readonly key: BaseCell;
  readonly indices: number[];
}

/**
 * The groups of rows with these values: in the order of the property's options, then of the values themselves, and rows
 * without one last in either direction. A row with a list stands in each of its groups.
 */
export function groupRows(values: readonly BaseCell[], options: readonly string[], descending: boolean): RowGroup[] {
  const groups = new Map<string, RowGroup>();
  function add(key: BaseCell, index: number): void {
    const identity = identityOf(key);
    const group = groups.get(identity);
    if (!group) groups.set(identity, { key: isEmpty(key) ? null : key, indices: [index] });
    else if (group.indices.at(-1) !== index) group.indices.push(index);
  }
  values.forEach((value, index) => {
    if (isList(value) && value.length > 0) for (const item of value) add(item, index);
    else add(value, index);
  });

  const direction = descending ? -1 : 1;
  const ranks = new Map(options.map((option, rank) => [option, rank]));
  const found = [...groups.values()];
  const keys = sortKeys(found.map(({ key }) => key));
  return found
    .map((group, at) => ({ group, rank: ranks.get(textOf(group.key)) ?? null, key: keys[at] ?? null }))
    .sort((a, b) => compareKeys(a.rank, b.rank, direction) || compareKeys(a.key, b.key, direction))
    .map(({ group }) => group);
}
