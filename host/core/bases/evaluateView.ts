import type { BaseCell, BaseColumn, BaseGroup, BaseRow, EvaluatedView } from '../../../src/bridge/records/bases';
import type { PropertySchema } from '../../../src/bridge/records/schema';
import { viewTextLimit } from '../../../src/shared/fileLimits';
import { isNote, type NoteIndex } from '../index/noteIndex';
import { optionsAt, taskSpecOf } from '../properties/propertySchema';
import { compareKeys, isDate, isList, itemsOf, sortKeys } from './cellValues';
import { chartSpec } from './chartSpec';
import { coverOf } from './coverOf';
import { Diagnostics } from './Diagnostics';
import type { Getter } from './expressions/functions';
import { nothing, type Scope } from './expressions/Scope';
import type { Base, DeclaredView } from './file/readBase';
import type { FileRow } from './fileRows';
import { groupRows } from './groupRows';
import { rowFilter } from './rowFilter';
import { type Summary, summaries } from './summaries';

/** What all views of a base share. */
export interface ViewContext {
  readonly base: Base;
  readonly scope: Scope;
  readonly index: NoteIndex;
  /** The files that pass the base's own filters, by path. */
  readonly files: readonly FileRow[];
  readonly schema: PropertySchema;
}

/** Files that are asked for the options in their folders: a view can show thousands, which seldom differ. */
const askedFiles = 200;

/** The declared options of a column's property, as the folders of these files have them. */
function optionsOf(id: string, files: readonly FileRow[], schema: PropertySchema): readonly string[] {
  const spec = id.startsWith('note.') ? taskSpecOf(schema, id.slice('note.'.length)) : undefined;
  if (!spec?.scopes) return spec?.options ?? [];
  return [...new Set(files.slice(0, askedFiles).flatMap(({ path }) => optionsAt(spec, path)))];
}

function textLength(cell: BaseCell): number {
  if (typeof cell === 'string') return cell.length;
  return isList(cell) ? cell.reduce((length: number, item) => length + textLength(item), 0) : 0;
}

/** Filters, sorts, cuts and groups. Groups and summaries are those of the rows that are shown. */
export function evaluateView({ config, chartType }: DeclaredView, context: ViewContext): EvaluatedView {
  const { base, scope, index, files, schema } = context;
  const { kind, image, date_property: date, group_by: groupBy } = config;
  const diagnostics = new Diagnostics(base.source);
  if (kind.kind === 'plugin') diagnostics.add('base_layout', `There is no layout “${kind.id}” here.`, kind.id);
  const getter = (id: string | null) => (id === null ? nothing : columnGetter(id, context, diagnostics));

  // Who names no file asks for the notes: not for the base itself, or for pictures.
  const candidates = config.filters || base.filters ? files : files.filter(({ path }) => isNote(path));
  const matching = candidates.filter(rowFilter(config.filters, scope, diagnostics));
  const keys = config.sort.map(({ property, descending }) => ({ get: getter(property), descending }));
  const shown = sorted(matching, keys).slice(0, config.limit ?? undefined);

  const ids = config.order ?? ['file.name', ...commonProperties(shown)];
  const getters = ids.map((id) => (fileTimes.has(id) ? readableTime(getter(id)) : getter(id)));
  let remainingText = viewTextLimit;
  const cellOf = (get: Getter, file: FileRow): BaseCell => {
    const cell = remainingText > 0 ? get(file) : null;
    remainingText -= textLength(cell);
    return cell;
  };
  const rows = shown.map((file): BaseRow => ({ path: file.path, cells: getters.map((get) => cellOf(get, file)) }));
  if (remainingText <= 0)
    diagnostics.add('base_size', 'Its columns hold too much text: the last rows stay empty.', base.source);
  const summaryNames = new Map(config.summaries);
  const columnAt = (at: number) => rows.map(({ cells }) => cells[at] ?? null);
  const footers = ids.map((id, at) => summaryNamed(summaryNames.get(id), diagnostics)?.(columnAt(at)));
  const summarise = (cellsAt: typeof columnAt) => footers.map((footer, at) => footer?.(cellsAt(at)) ?? null);

  const totals = summarise(columnAt);
  const widths = new Map(config.column_size);
  const columns = ids.map(
    (id, at): BaseColumn => ({
      id,
      display_name: base.displayNames.get(id) ?? fileHeadings.get(id) ?? id.slice(id.indexOf('.') + 1),
      width: widths.get(id) ?? null,
      summary: totals[at] ?? null,
    }),
  );
  const groups = groupBy
    ? groupRows(shown.map(getter(groupBy.property)), optionsOf(groupBy.property, shown, schema), groupBy.descending)
    : [];

  return {
    kind: kind.kind === 'chart' ? { kind: 'chart', spec: chartSpec(chartType, columns, rows) } : kind,
    columns,
    rows,
    total: matching.length,
    groups: groups.map(
      ({ key, indices }): BaseGroup => ({
        key,
        count: indices.length,
        row_indices: indices,
        summaries: summarise((at) => indices.map((row) => rows[row]?.cells[at] ?? null)),
      }),
    ),
    images: shown
      .map(getter(image))
      .map((cell, row) => (cell === null ? null : coverOf(cell, index, shown[row]?.path ?? ''))),
    image,
    image_contain: config.image_contain,
    dates: shown.map(getter(date)).map((cell) => (cell === null ? null : dayOf(cell))),
    date,
    diagnostics: diagnostics.all,
  };
}

/** A column that can't be read stays empty. A broken formula is told of once, among the diagnostics about the file. */
function columnGetter(id: string, { base, scope }: ViewContext, diagnostics: Diagnostics): Getter {
  const isDeclared = id.startsWith('formula.') && base.formulas.has(id.slice('formula.'.length));
  return (
    (isDeclared ? new Diagnostics('') : diagnostics).attempt(`The column “${id}”`, id, () => scope.column(id)) ??
    nothing
  );
}

const fileHeadings: ReadonlyMap<string, string> = new Map([
  ['file.file', 'File'],
  ['file.link', 'Link'],
  ['file.name', 'Name'],
  ['file.basename', 'Name'],
  ['file.fullname', 'File name'],
  ['file.path', 'Path'],
  ['file.folder', 'Folder'],
  ['file.ext', 'Extension'],
  ['file.ctime', 'Created'],
  ['file.mtime', 'Changed'],
  ['file.size', 'Size'],
  ['file.links', 'Links'],
  ['file.backlinks', 'Backlinks'],
  ['file.embeds', 'Embeds'],
  ['file.tags', 'Tags'],
]);

const fileTimes: ReadonlySet<string> = new Set(['file.ctime', 'file.mtime']);

/** To the minute. Filters and sorting go by the second. */
function readableTime(get: Getter): Getter {
  return (row) => {
    const time = get(row);
    return typeof time === 'string' ? time.slice(0, 16).replace('T', ' ') : time;
  };
}

const mostCommonProperties = 6;

/** What a view shows that doesn't say it: the properties that most of its notes have, the most frequent first. */
function commonProperties(files: readonly FileRow[]): string[] {
  const counts = new Map<string, number>();
  for (const { facts } of files) {
    for (const [key, { t }] of Object.entries(facts.frontmatter)) {
      // The name stands there already.
      if (t !== 'null' && key !== 'title') counts.set(key, (counts.get(key) ?? 0) + 1);
    }
  }
  return [...counts]
    .filter(([, count]) => count > files.length / 2)
    .sort(([, a], [, b]) => b - a)
    .slice(0, mostCommonProperties)
    .map(([key]) => `note.${key}`);
}

function summaryNamed(name: string | undefined, diagnostics: Diagnostics): Summary | undefined {
  const summary = name === undefined ? undefined : summaries.get(name.toLowerCase());
  if (name !== undefined && !summary) diagnostics.add('base_summary', `There is no summary “${name}”.`, name);
  return summary;
}

/** Equal rows keep their order. Each value is read once, not for every comparison. */
function sorted(
  files: readonly FileRow[],
  keys: readonly { readonly get: Getter; readonly descending: boolean }[],
): readonly FileRow[] {
  if (keys.length === 0) return files;
  const directions = keys.map(({ descending }) => (descending ? -1 : 1));
  const columns = keys.map(({ get }) => sortKeys(files.map(get)));
  return files
    .map((file, row) => ({ file, values: columns.map((column) => column[row] ?? null) }))
    .sort((a, b) => {
      for (let at = 0; at < directions.length; at++) {
        const order = compareKeys(a.values[at] ?? null, b.values[at] ?? null, directions[at] ?? 1);
        if (order !== 0) return order;
      }
      return 0;
    })
    .map(({ file }) => file);
}

function dayOf(cell: BaseCell): string | null {
  return itemsOf(cell).find(isDate)?.slice(0, 10) ?? null;
}
