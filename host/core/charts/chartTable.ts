import { ChartProblem } from './chartProblem';
import type { ChartSource } from './chartSource';
import { type Amounts, noUnit, readAmounts, type Unit } from './readAmounts';
import { highsAndLows, largestSlices } from './thinOut';
import { readTime } from './timeScale';

/** What a chart shows and its table lists. */
export interface ChartTable {
  readonly x: string;
  readonly series: readonly string[];
  readonly rows: readonly ChartRow[];
  /** What all numbers are measured in. */
  readonly unit: Unit;
  /** What `at` of the rows counts; null where they are just names. */
  readonly along: Along;
  /** A sentence about rows that aren't shown, or "". */
  readonly leftOut: string;
}

export interface ChartRow {
  readonly label: string;
  /** How far along the axis of a line it lies. */
  readonly at: number;
  /** As written, one for each series, like `values`. */
  readonly texts: readonly string[];
  readonly values: readonly (number | null)[];
}

export type Along = 'time' | 'number' | null;

/** More can't be told apart on a phone, nor drawn without a wait. */
const most = { series: 24, bars: 120, points: 400, slices: 12 };

/** Fails with a `ChartProblem` when the source holds nothing to draw. */
export function chartTable(source: ChartSource): ChartTable {
  const { type, x, columns } = source;
  if (source.rows.length === 0) throw new ChartProblem('There is nothing to draw yet: the source has no rows.');
  const textsOf = (name: string) => source.rows.map((row) => row[columns.indexOf(name)]?.trim() ?? '');
  const series = readSeries(source, textsOf);
  const labels = textsOf(x);
  const { along, places } = readPlaces(labels);
  const rows = labels.map((label, index) => ({
    label,
    at: places[index] ?? index,
    texts: series.map(({ texts }) => texts[index] ?? ''),
    values: series.map(({ values }) => values[index] ?? null),
  }));
  const [unit = noUnit] = series.map((one) => one.unit);
  const isOneUnit = series.every((one) => one.unit.before === unit.before && one.unit.after === unit.after);
  const table = { x, series: series.map(({ name }) => name), unit: isOneUnit ? unit : noUnit, along };

  if (type === 'pie' || type === 'donut') return { ...table, rows: largestSlices(rows, most.slices), leftOut: '' };
  if (type === 'bar') {
    const shown = rows.slice(0, Math.floor(most.bars / series.length));
    const leftOut = `The first ${shown.length} of ${count(rows)} rows are shown. A line has room for all.`;
    return { ...table, rows: shown, leftOut: shown.length < rows.length ? leftOut : '' };
  }
  if (along) rows.sort((a, b) => a.at - b.at);
  const shown = highsAndLows(rows, most.points);
  const leftOut = `Drawn from the highs and lows of ${count(rows)} rows.`;
  return { ...table, rows: shown, leftOut: shown.length < rows.length ? leftOut : '' };
}

const count = (rows: readonly unknown[]) => rows.length.toLocaleString('en');

type Series = Amounts & { readonly name: string; readonly texts: readonly string[] };

function readSeries({ type, x, y, columns }: ChartSource, textsOf: (name: string) => string[]): readonly Series[] {
  const isNamed = y.length > 0;
  const names = isNamed ? y : columns.filter((name) => name !== x);
  const all = names.slice(0, most.series + 1).map((name) => {
    const texts = textsOf(name);
    return { name, texts, ...readAmounts(texts) };
  });
  const withNumbers = all.filter(({ values }) => values.some((value) => value !== null));
  const wordy = all.find((one) => !withNumbers.includes(one));
  if (wordy && (isNamed || withNumbers.length === 0)) {
    const isFormula = wordy.texts.some((text) => text.startsWith('='));
    throw new ChartProblem(
      `“${wordy.name}” holds ${isFormula ? 'formulas, and a chart needs their results' : 'no numbers'}.`,
    );
  }
  if (withNumbers.length === 0) throw new ChartProblem('“y” must name a column with numbers.');
  if (withNumbers.length > most.series)
    throw new ChartProblem(`A chart shows at most ${most.series} columns. Name them under “y”.`);
  const isRound = type === 'pie' || type === 'donut';
  if (isRound && withNumbers.length > 1) throw new ChartProblem(`A ${type} shows one column. Name just one under “y”.`);
  return withNumbers;
}

/** Times and numbers lie as far apart as they are; names stand in the order of the rows. */
function readPlaces(labels: readonly string[]): { readonly along: Along; readonly places: readonly number[] } {
  for (const [along, read] of [
    ['time', readTime],
    ['number', readNumber],
  ] as const) {
    const places = labels.map(read);
    if (places.every((place) => place !== null) && new Set(places).size > 1) return { along, places };
  }
  return { along: null, places: [] };
}

function readNumber(label: string): number | null {
  return /^-?\d{1,15}(?:\.\d+)?$/.test(label) ? Number(label) : null;
}
