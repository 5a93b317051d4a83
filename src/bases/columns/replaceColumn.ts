import type { BaseEditOp, BaseViewConfig, FilterNode } from '../../bridge/records/bases';
import { viewSet } from '../baseHost';

/** The tree with the conditions on one property put on another. */
function filtersOn(node: FilterNode, id: string, next: string): FilterNode {
  if (node.node !== 'leaf') return { ...node, children: node.children.map((child) => filtersOn(child, id, next)) };
  return node.leaf?.property === id ? { node: 'leaf', source: '', leaf: { ...node.leaf, property: next } } : node;
}

/** The keys of a view that name a column, with another in its place; null leaves it out. */
function keysWithout(tab: BaseViewConfig, id: string, next: string | null) {
  const place = <Item>(item: Item, column: string, moved: (column: string) => Item): readonly Item[] => {
    if (column !== id) return [item];
    return next === null ? [] : [moved(next)];
  };
  const single = (column: string | null) => (column === id ? next : column);
  const sorted = (sort: BaseViewConfig['sort']) =>
    sort.flatMap((key) => place(key, key.property, (property) => ({ ...key, property })));
  const paired = <Value>(pairs: readonly (readonly [string, Value])[]) =>
    pairs.flatMap((pair) => place(pair, pair[0], (column) => [column, pair[1]] as const));
  const sizes = paired(tab.column_size);
  return {
    order: [tab.order, tab.order?.flatMap((column) => place(column, column, (moved) => moved))],
    sort: [tab.sort, sorted(tab.sort)],
    groupBy: [tab.group_by, sorted(tab.group_by ? [tab.group_by] : [])[0] ?? null],
    summaries: [tab.summaries, paired(tab.summaries)],
    columnSize: [tab.column_size, sizes.length > 0 ? Object.fromEntries(sizes) : null],
    image: [tab.image, single(tab.image)],
    dateProperty: [tab.date_property, single(tab.date_property)],
    filters: [tab.filters, tab.filters && next !== null ? filtersOn(tab.filters, id, next) : tab.filters],
  } as const;
}

/** The edits that put one column in the place of another, wherever a base names it. Null takes it out of the views. */
export function replaceColumn(
  tabs: readonly BaseViewConfig[],
  fileFilters: FilterNode | null,
  id: string,
  next: string | null,
): BaseEditOp[] {
  const isNamed = (value: unknown) => JSON.stringify(value ?? null).includes(JSON.stringify(id));
  const views = tabs.flatMap((tab, view) =>
    Object.entries(keysWithout(tab, id, next)).flatMap(([key, [stored, value]]) =>
      isNamed(stored) ? viewSet(view, key, value) : [],
    ),
  );
  if (next === null || !isNamed(fileFilters) || !fileFilters) return views;
  return [...views, { op: 'fileFilters', value: filtersOn(fileFilters, id, next) }];
}
