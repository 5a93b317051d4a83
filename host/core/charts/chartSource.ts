import { parseDocument } from 'yaml';
import { failureText } from '../failures';
import { isTooDeep } from '../index/readProperties';
import type { Vault } from '../vault';
import { folderOf, joined } from '../vaultPath';
import { ChartProblem } from './chartProblem';
import { readCsv } from './readCsv';

export const chartTypes = ['bar', 'line', 'area', 'pie', 'donut'] as const;
export type ChartType = (typeof chartTypes)[number];

/** What a chart's source asks for, with the cells of the file or of the values that it names. */
export interface ChartSource {
  readonly type: ChartType;
  readonly title: string;
  /** The first column when nothing is named. */
  readonly x: string;
  readonly y: readonly string[];
  readonly columns: readonly string[];
  readonly rows: readonly (readonly string[])[];
}

/** Longer ones are nothing that somebody wrote, and reading them would hold up everyone. */
const longestYaml = 100_000;
const largestFile = 20_000_000;

type Settings = ReadonlyMap<unknown, unknown>;

/** Fails with a `ChartProblem` when it can't be understood. */
export function readChartSource(vault: Vault, source: string, notePath: string): ChartSource {
  const settings = readSettings(source);
  const type = chartTypes.find((name) => name === textOf(settings.get('type')).toLowerCase());
  if (!type) throw new ChartProblem(`“type” must be one of ${chartTypes.join(', ')}.`);
  const { columns, rows } = readCells(vault, settings.get('source'), notePath);
  const x = textOf(settings.get('x')) || (columns[0] ?? '');
  const named = settings.get('y');
  const y = (Array.isArray(named) ? named : [named]).map(textOf).filter((name) => name !== '');
  for (const name of [x, ...y]) if (!columns.includes(name)) throw new ChartProblem(missingColumn(name, columns));
  return {
    type,
    title: textOf(settings.get('title')),
    x,
    y: y.length > 0 ? [...new Set(y)] : columns.filter((name) => name !== x),
    columns,
    rows,
  };
}

function missingColumn(name: string, columns: readonly string[]): string {
  const known = columns.slice(0, 12).map((column) => `“${column}”`);
  return `There is no column “${name}”. There is ${known.join(', ')}${columns.length > 12 ? ' and more' : ''}.`;
}

/** All plain values as texts, exactly as they are written: "0012" and "7.0" are what people want to read. */
function readSettings(source: string): Settings {
  const settings = source.trimStart().startsWith('{') ? (readJson(source) ?? readYaml(source)) : readYaml(source);
  if (settings instanceof Map) return settings;
  throw new ChartProblem('A chart begins with a line such as “type: bar”.');
}

function readYaml(source: string): unknown {
  if (source.length > longestYaml) {
    throw new ChartProblem(
      'So many values are better kept in a .csv file beside the note: name it with “source: { file: … }”.',
    );
  }
  if (isTooDeep(source)) throw new ChartProblem('This is nested too deeply for a chart.');
  const document = parseDocument(source, { schema: 'failsafe', prettyErrors: false, logLevel: 'silent' });
  const [mistake] = document.errors;
  if (mistake) {
    const line = source.slice(0, mistake.pos[0]).split('\n').length;
    throw new ChartProblem(`Line ${line} can't be read: ${mistake.message}.`);
  }
  try {
    return document.toJS({ mapAsMap: true });
  } catch (error) {
    throw new ChartProblem(`This can't be read: ${failureText(error)}.`);
  }
}

/** How a base hands over its rows: far faster to read than YAML. */
function readJson(source: string): unknown {
  try {
    return JSON.parse(source, (_, value: unknown) => {
      if (typeof value !== 'object' || value === null) return value === null ? '' : String(value);
      return Array.isArray(value) ? value : new Map(Object.entries(value));
    });
  } catch {
    return null;
  }
}

type Cells = Pick<ChartSource, 'columns' | 'rows'>;

function readCells(vault: Vault, from: unknown, notePath: string): Cells {
  const settings: Settings = from instanceof Map ? from : new Map();
  const file = textOf(settings.get('file'));
  if (file) return readFile(vault, joined(folderOf(notePath), file), file);
  const values = settings.get('values');
  if (!Array.isArray(values))
    throw new ChartProblem('“source” needs “values”, a list of rows, or “file”, a .csv beside the note.');
  const records = values.filter((value): value is Settings => value instanceof Map);
  const columns = [...new Set(records.flatMap((record) => [...record.keys()]))];
  return { columns: columns.map(textOf), rows: records.map((record) => columns.map((key) => textOf(record.get(key)))) };
}

function readFile(vault: Vault, path: string, name: string): Cells {
  const [columns = [], ...rows] = readCsv(textOfFile(vault, path, name));
  return { columns: columns.map((column) => column.trim()), rows };
}

function textOfFile(vault: Vault, path: string, name: string): string {
  const { size } = vault.stat(path) ?? {};
  if (size === undefined) throw new ChartProblem(`There is no file “${name}” beside the note.`);
  if (size > largestFile) throw new ChartProblem(`“${name}” is too large for a chart.`);
  return vault.text(path);
}

function textOf(value: unknown): string {
  return typeof value === 'string' ? value.trim() : '';
}
