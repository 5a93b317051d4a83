/*
 * Turns the text of a chart's source into its type, title and columns of cells. The settings are
 * parsed first, as JSON or else as YAML; then the rows are fetched from the source itself or from
 * a CSV file. Once the column names are known, a callback picks the ones to keep, and its order
 * decides which is `x`. Mistakes that the writer can mend are thrown as a `ChartProblem`, while
 * errors of the vault pass through as they are.
 */
import { parseDocument } from 'yaml';
import { errorText } from '../../../src/shared/errorText';
import { chartFileLimit, yamlLengthLimit } from '../../../src/shared/fileLimits';
import { dirName, joinPath } from '../../../src/shared/pathParts';
import { isTooDeep } from '../properties/readProperties';
import { isObject, type JsonObject } from '../settingsFile';
import type { Vault } from '../vault';
import { readCsv } from './readCsv';

/**
 * Both the type and the message about a wrong type come from this list.
 */
const chartTypes = ['bar', 'line', 'area', 'pie', 'donut'] as const;
export type ChartType = (typeof chartTypes)[number];

/** Whether it shows the shares of a whole: one column, and a colour for each row. */
export function isRound(type: ChartType): boolean {
  return type === 'pie' || type === 'donut';
}

/** What a chart's source asks for, with the cells it is about. */
export interface ChartSource {
  readonly type: ChartType;
  readonly title: string;
  readonly x: Column;
  readonly y: readonly Column[];
  /** Whether the source names the columns of `y`. If not, they are all but `x`. */
  readonly isNamed: boolean;
}

/**
 * All columns of a chart have one text for each row, so the same index means the same row in each
 * of them.
 */
interface Column {
  readonly name: string;
  /** As written: "0012" and "7.0" are what people want to read. */
  readonly texts: readonly string[];
}

/** Fails with a `ChartProblem` when the source can't be understood. */
export function readChartSource(vault: Vault, source: string, notePath: string): ChartSource {
  const settings = readSettings(source);
  const type = chartTypes.find((name) => name === textOf(settings.type).toLowerCase());
  if (!type) throw new ChartProblem(`“type” must be one of ${chartTypes.join(', ')}.`);
  const askedX = textOf(settings.x);
  // `y` may be one name or a list. Blank names are dropped, so an empty `y` counts as not given.
  const askedY = [settings.y].flat().map(textOf).filter(Boolean);

  // The picked set keeps its order and holds a name once, so `x` comes first and is never drawn
  // against itself. With columns a, b, c and `x: b` the result is b, a, c; with `x: a` and `y: [a,
  // b]` only b is left for `y`.
  const [x, ...y] = readColumns(vault, settings.source, notePath, (names) => {
    const [first = ''] = names;
    const missing = [askedX, ...askedY].find((name) => name !== '' && !names.includes(name));
    if (missing) throw new ChartProblem(`There is no column “${missing}”. The columns are ${listed(names)}.`);
    const named = askedX || first;
    return new Set([named, ...(askedY.length > 0 ? askedY : names)]);
  });
  // Covers both a source without any column and a CSV file that ends after its header.
  if (!x?.texts.length) throw new ChartProblem('There is nothing to draw yet: the source has no rows.');
  return { type, title: textOf(settings.title), x, y, isNamed: askedY.length > 0 };
}

function listed(names: readonly string[]): string {
  const most = 12;
  return (
    names
      .slice(0, most)
      .map((name) => `“${name}”`)
      .join(', ') + (names.length > most ? ' and more' : '')
  );
}

function readSettings(source: string): JsonObject {
  const settings = readJson(source) ?? readYaml(source);
  if (!isObject(settings)) throw new ChartProblem('A chart begins with a line such as “type: bar”.');
  return settings;
}

/** How a base hands over its rows: far faster to read than YAML. */
function readJson(source: string): unknown {
  // YAML may begin with a brace too, as in "{type: bar}". Such text fails as JSON, and the null
  // sends it on to the YAML reader.
  try {
    return source.startsWith('{') ? JSON.parse(source) : null;
  } catch {
    return null;
  }
}

function readYaml(source: string): unknown {
  if (source.length > yamlLengthLimit) {
    throw new ChartProblem(
      'There are too many values in the note. Keep them in a .csv file beside it, and name that: “source: { file: … }”.',
    );
  }
  // Like the length, the depth is checked before the parser gets the text.
  if (isTooDeep(source)) throw new ChartProblem('This is nested too deeply for a chart.');
  // The failsafe schema leaves plain values as strings, so 0012 doesn't turn into 12.
  const document = parseDocument(source, { schema: 'failsafe', prettyErrors: false, logLevel: 'silent' });
  const [mistake] = document.errors;
  if (mistake) {
    const line = source.slice(0, mistake.pos[0]).split('\n').length;
    throw new ChartProblem(`Line ${line} can't be read: ${mistake.message}.`);
  }
  // Aliases are resolved only at this step, so one without an anchor fails here although the
  // parser reported no error.
  try {
    return document.toJS();
  } catch (error) {
    throw new ChartProblem(`This can't be read: ${errorText(error)}.`);
  }
}

/** Chooses among the names of all columns. */
type Pick = (names: readonly string[]) => ReadonlySet<string>;

function readColumns(vault: Vault, from: unknown, notePath: string, pick: Pick): readonly Column[] {
  const { file, values } = isObject(from) ? from : {};
  const name = textOf(file);
  // A file wins over `values` when both are given. Its path starts at the folder of the note.
  if (name) return readFile(fileText(vault, joinPath(dirName(notePath), name), name), pick);
  if (!Array.isArray(values)) {
    throw new ChartProblem('“source” needs “values”, a list of rows, or “file”, a .csv beside the note.');
  }
  const rows = values.filter(isObject);
  // Names are collected from all rows in the order they first appear, since rows may differ: {a:
  // 1} and {b: 2} give the columns a and b.
  const names = [...new Set(rows.flatMap(Object.keys))];
  if (names.length === 0) return [];
  // A row without the column gets an empty text, which keeps the rows aligned. Asking for own keys
  // matters for a column named "constructor", which each object would otherwise seem to have.
  return Array.from(pick(names), (column) => ({
    name: column,
    texts: rows.map((row) => (Object.hasOwn(row, column) ? textOf(row[column]) : '')),
  }));
}

function fileText(vault: Vault, path: string, name: string): string {
  // The size is looked up first, so a file over the limit is never read.
  const { size } = vault.stat(path) ?? {};
  if (size === undefined) throw new ChartProblem(`There is no file “${name}” beside the note.`);
  if (size > chartFileLimit) throw new ChartProblem(`“${name}” is too large for a chart.`);
  return vault.text(path);
}

function readFile(text: string, pick: Pick): readonly Column[] {
  // Stays null until the first row, which is taken as the header. Later rows add only the cells of
  // picked columns.
  let columns: readonly { readonly name: string; readonly at: number; readonly texts: string[] }[] | null = null;
  readCsv(text, (cells) => {
    if (columns) {
      // A row that is too short gives an empty text here, so the columns stay equally long.
      for (const { at, texts } of columns) texts.push(cells[at]?.trim() ?? '');
    } else {
      const names = cells.map((cell) => cell.trim());
      // Of two columns with the same name the first is read.
      columns = Array.from(pick(names), (name) => ({ name, at: names.indexOf(name), texts: [] }));
    }
  });
  return columns ?? [];
}

/**
 * Numbers and booleans come from JSON, and 0 becomes "0", not an empty text. Null, lists and
 * objects count as empty.
 */
function textOf(value: unknown): string {
  return typeof value === 'string'
    ? value.trim()
    : typeof value === 'number' || typeof value === 'boolean'
      ? String(value)
      : '';
}

/** Why a source can't be drawn: a sentence that says what to change, shown above the source. */
export class ChartProblem extends Error {}
