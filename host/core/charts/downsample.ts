import { ChartProblem } from './chartSource';
import type { ChartRow } from './chartTable';

type Values = readonly (number | null)[];

/** Leaves the shape of each line as it looks: of every stretch of rows, those where a line is highest or lowest stay. */
export function highsAndLows(
  rows: readonly number[],
  lines: readonly { readonly values: Values }[],
  most: number,
): readonly number[] {
  if (rows.length <= most) return rows;
  const stretch = Math.ceil(rows.length / Math.floor(most / (2 * lines.length)));
  const kept: number[] = [];
  for (let start = 0; start < rows.length; start += stretch) {
    const part = rows.slice(start, start + stretch);
    const ends = new Set([rows[0], rows.at(-1), ...lines.flatMap(({ values }) => extremes(part, values))]);
    const stays = part.filter((row) => ends.has(row));
    // A stretch without any number stays as one row: a gap in the lines.
    kept.push(...(stays.length > 0 ? stays : part.slice(0, 1)));
  }
  return kept;
}

/** The rows with the lowest and the highest value. */
function extremes(rows: readonly number[], values: Values): readonly number[] {
  let low: number | null = null;
  let high: number | null = null;
  for (const row of rows) {
    const value = values[row] ?? null;
    if (value === null) continue;
    if (low === null || value < (values[low] ?? 0)) low = row;
    if (high === null || value > (values[high] ?? 0)) high = row;
  }
  return [low, high].filter((row) => row !== null);
}

/** The shares of a whole, in the order of the rows. The smallest of many become one. */
export function largestShares(rows: readonly ChartRow[], most: number): readonly ChartRow[] {
  const size = ({ values: [value] }: ChartRow) => value ?? 0;
  const known = rows.filter((row) => row.values[0] !== null);
  if (known.some((row) => size(row) < 0)) throw new ChartProblem('No share of a whole is below zero. Use “type: bar”.');
  if (known.every((row) => size(row) === 0))
    throw new ChartProblem('There is nothing to share out: every number is 0.');
  if (known.length <= most) return known;
  const large = new Set(known.toSorted((a, b) => size(b) - size(a)).slice(0, most - 1));
  const small = known.filter((row) => !large.has(row));
  const sum = Number(small.reduce((total, row) => total + size(row), 0).toPrecision(12));
  const rest = { label: `${small.length} others`, at: 0, texts: [String(sum)], values: [sum] };
  return [...known.filter((row) => large.has(row)), rest];
}
