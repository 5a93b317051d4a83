import { ChartProblem, type ChartSource, isRound } from './chartSource';
import { highsAndLows, largestShares } from './downsample';
import { type Amounts, noUnit, readAmounts, type Unit } from './readAmounts';
import { readTime } from './timeScale';

/** What a chart shows and its table lists. */
export interface ChartTable {
  readonly x: string;
  readonly series: readonly string[];
  readonly rows: readonly ChartRow[];
  /** What all numbers are measured in. */
  readonly unit: Unit;
  /** What `at` of the rows counts; null where they are just names. */
  readonly axisKind: AxisKind;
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

type AxisKind = 'time' | 'number' | null;

/** More can't be told apart on a phone, nor drawn without a wait. */
const most = { series: 24, bars: 120, points: 400, slices: 12 };

/** Picks what is drawn, however much there is. Fails with a `ChartProblem` when there is nothing to draw. */
export function chartTable(source: ChartSource): ChartTable {
  const series = readSeries(source);
  const labels = source.x.texts;
  const { axisKind, places } = readPlaces(labels);
  const rowsAt = (indexes: readonly number[]) =>
    indexes.map((index) => ({
      label: labels[index] ?? '',
      at: places[index] ?? index,
      texts: series.map(({ texts }) => texts[index] ?? ''),
      values: series.map(({ values }) => values[index] ?? null),
    }));
  const table = { x: source.x.name, series: series.map(({ name }) => name), unit: commonUnit(series), axisKind };
  const all = labels.map((_, index) => index);
  const count = all.length.toLocaleString('en');

  switch (source.type) {
    case 'bar': {
      const shown = all.slice(0, Math.floor(most.bars / series.length));
      const leftOut = `The first ${shown.length} of ${count} rows are shown. A line has room for all.`;
      return { ...table, rows: rowsAt(shown), leftOut: shown.length < all.length ? leftOut : '' };
    }
    case 'line':
    case 'area': {
      const inOrder = axisKind ? all.sort((a, b) => (places[a] ?? 0) - (places[b] ?? 0)) : all;
      const shown = highsAndLows(inOrder, series, most.points);
      const leftOut = `Drawn from the highs and lows of ${count} rows.`;
      return { ...table, rows: rowsAt(shown), leftOut: shown.length < all.length ? leftOut : '' };
    }
    default:
      return { ...table, rows: largestShares(rowsAt(all), most.slices), leftOut: '' };
  }
}

type Series = Amounts & { readonly name: string; readonly texts: readonly string[] };

function readSeries({ type, y, isNamed }: ChartSource): readonly Series[] {
  const all = y.slice(0, most.series + 1).map((column) => ({ ...column, ...readAmounts(column.texts) }));
  const withNumbers = all.filter(({ values }) => values.some((value) => value !== null));
  const wordy = all.find((column) => !withNumbers.includes(column));
  if (wordy && (isNamed || withNumbers.length === 0)) {
    const isFormula = wordy.texts.some((text) => text.startsWith('='));
    throw new ChartProblem(
      `“${wordy.name}” holds ${isFormula ? 'formulas, and a chart needs their results' : 'no numbers'}.`,
    );
  }
  if (withNumbers.length === 0) throw new ChartProblem('“y” must name a column with numbers.');
  if (withNumbers.length > most.series)
    throw new ChartProblem(`A chart shows at most ${most.series} columns. Name them under “y”.`);
  if (isRound(type) && withNumbers.length > 1)
    throw new ChartProblem(`A ${type} shows one column. Name just one under “y”.`);
  return withNumbers;
}

function commonUnit([first, ...others]: readonly Series[]): Unit {
  const unit = first?.unit ?? noUnit;
  return others.every((one) => one.unit.before === unit.before && one.unit.after === unit.after) ? unit : noUnit;
}

/** Times and numbers lie as far apart as they are; names stand in the order of the rows. */
function readPlaces(labels: readonly string[]): { readonly axisKind: AxisKind; readonly places: readonly number[] } {
  for (const [axisKind, read] of [
    ['time', readTime],
    ['number', readNumber],
  ] as const) {
    const places: number[] = [];
    for (const label of labels) {
      const place = read(label);
      if (place === null) break;
      places.push(place);
    }
    if (places.length === labels.length && places.some((place) => place !== places[0])) return { axisKind, places };
  }
  return { axisKind: null, places: [] };
}

function readNumber(label: string): number | null {
  return /^-?\d{1,15}(?:\.\d+)?$/.test(label) ? Number(label) : null;
}
