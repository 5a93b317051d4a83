import type { BaseSort, BaseViewConfig, FilterNode, ViewKind } from '../../../../src/bridge/records/bases';
import { parseExpression } from '../expressions/parseExpression';
import { readLeaf } from '../expressions/plainForms';
import { type Data, type DataMap, isDataList, isDataMap, listOf, mapOf, readYaml, scalarText } from './yamlData';

/** What a base declares. */
export interface Base {
  readonly source: string;
  readonly filters: FilterNode | null;
  readonly formulas: ReadonlyMap<string, string>;
  /** By column id. */
  readonly displayNames: ReadonlyMap<string, string>;
  readonly views: readonly DeclaredView[];
}

export interface DeclaredView {
  readonly config: BaseViewConfig;
  readonly chartType: string;
}

const plainLayouts = ['table', 'cards', 'list', 'gallery', 'kanban', 'calendar'] as const;
const rowHeights = ['compact', 'normal', 'tall', 'extra'] as const;
const conjunctions = ['and', 'or', 'not'] as const;

/** A value of the wrong kind counts as absent. Fails with a `SyntaxProblem` when the YAML is broken. */
export function readBase(source: string): Base {
  const { data } = readYaml(source);
  return {
    source,
    filters: readFilters(data.get('filters')),
    formulas: new Map(Array.from(mapOf(data.get('formulas')), ([name, text]) => [name, scalarText(text) ?? ''])),
    displayNames: new Map(byColumn(data.get('properties'), (entry) => scalarText(mapOf(entry).get('displayName')))),
    views: listOf(data.get('views')).map((view) => readView(mapOf(view))),
  };
}

/** A bare key stands for the note's property. */
export function columnId(text: string): string {
  return /^(?:note|file|formula)\./.test(text) ? text : `note.${text}`;
}

export function readView(view: DataMap): DeclaredView {
  const text = (key: string) => scalarText(view.get(key));
  const size = (key: string) => positive(view.get(key));
  const texts = (key: string) => {
    return (view.get(key) ?? null) === null ? null : listOf(view.get(key)).flatMap((item) => scalarText(item) ?? []);
  };
  const config: BaseViewConfig = {
    name: text('name') ?? '',
    type_raw: text('type') ?? '',
    kind: readKind(text('type') || 'table'),
    filters: readFilters(view.get('filters')),
    order: texts('order')?.map(columnId) ?? null,
    sort: listOf(view.get('sort')).flatMap((key) => readSort(key) ?? []),
    group_by: readSort(view.get('groupBy')),
    limit: Math.floor(size('limit') ?? 0) || null,
    summaries: byColumn(view.get('summaries'), scalarText),
    column_size: byColumn(view.get('columnSize'), positive),
    image: readColumn(view.get('image')),
    image_contain: text('imageFit') === 'contain',
    date_property: readColumn(view.get('dateProperty')),
    row_height: rowHeights.find((height) => height === text('rowHeight')) ?? null,
    card_size: size('cardSize'),
    image_aspect_ratio: size('imageAspectRatio'),
    markers: text('markers'),
    separator: text('separator'),
    indent_properties: view.get('indentProperties') === true,
    column_width: size('columnWidth'),
    hide_empty_columns: view.get('hideEmptyColumns') === true,
    column_order: texts('columnOrder'),
  };
  return { config, chartType: text('chartType') ?? 'bar' };
}

/** A chart gets its `spec` when the view is evaluated. */
function readKind(type: string): ViewKind {
  const kind = plainLayouts.find((layout) => layout === type);
  if (kind) return { kind };
  return type === 'chart' ? { kind: type, spec: '' } : { kind: 'plugin', id: type, owner: null, approximate_as: null };
}

function positive(data: Data | undefined): number | null {
  return typeof data === 'number' && data > 0 && Number.isFinite(data) ? data : null;
}

function readColumn(data: Data | undefined): string | null {
  const text = scalarText(data);
  return text ? columnId(text) : null;
}

function readSort(data: Data | undefined): BaseSort | null {
  const property = readColumn(isDataMap(data) ? data.get('property') : data);
  const descending = scalarText(mapOf(data).get('direction'))?.toUpperCase() === 'DESC';
  return property ? { property, descending } : null;
}

function byColumn<Value>(data: Data | undefined, read: (data: Data) => Value | null): [string, Value][] {
  return [...mapOf(data)].flatMap(([key, entry]): [string, Value][] => {
    const value = read(entry);
    return value === null ? [] : [[columnId(key), value]];
  });
}

/**
 * The whole tree of a base or view. Conditions that a lone text joins with "&&" are one each, so that they can be edited,
 * and new notes meet them.
 */
export function readFilters(data: Data | undefined): FilterNode | null {
  const root = readFilter(data);
  if (root?.node !== 'leaf' || root.leaf) return root;
  const children = root.source.split('&&').map((part) => {
    const source = part.trim();
    return { node: 'leaf', source, leaf: readLeaf(source) } as const;
  });
  return children.every(({ source, leaf }) => leaf || standsAlone(source)) ? { node: 'and', children } : root;
}

/** Whether "&&" can join this text to others as it is: it was not cut within quotes or brackets, and binds no looser. */
function standsAlone(source: string): boolean {
  try {
    parseExpression(source);
    return !source.includes('||');
  } catch {
    return false;
  }
}

/** A list, and a mapping of several groups, ask for all of them. Any other mapping is a leaf that can't be read. */
function readFilter(data: Data | undefined): FilterNode | null {
  const childrenOf = (list: Data | undefined) => listOf(list).flatMap((child) => readFilter(child) ?? []);
  if (isDataList(data)) return { node: 'and', children: childrenOf(data) };
  if (!isDataMap(data)) {
    const source = scalarText(data);
    return source?.trim() ? { node: 'leaf', source, leaf: readLeaf(source) } : null;
  }
  const groups = Array.from(data, ([key, value]): FilterNode => {
    const node = conjunctions.find((name) => name === key);
    return node
      ? { node, children: childrenOf(value) }
      : { node: 'leaf', source: `${key}: ${scalarText(value) ?? '…'}`, leaf: null };
  });
  return groups.length > 1 ? { node: 'and', children: groups } : (groups[0] ?? null);
}
