import { ChartProblem } from './chartProblem';
import type { ChartRow } from './chartTable';

/** Leaves the shape of each line as it looks: of every stretch of rows, those where a line is highest or lowest stay. */
export function highsAndLows(rows: readonly ChartRow[], most: number): readonly ChartRow[] {
  if (rows.length <= most) return rows;
  const lines = rows[0]?.values.length ?? 1;
  const stretch = Math.ceil(rows.length / Math.floor(most / (2 * lines)));
  const kept: ChartRow[] = [];
  for (let start = 0; start < rows.length; start += stretch) {
    const part = rows.slice(start, start + stretch);
    const peaks = new Set([rows[0], rows.at(-1)]);
    for (let line = 0; line < lines; line += 1) for (const row of ends(part, line)) peaks.add(row);
    // A stretch without any number stays as one row: a gap in the lines.
    const stays = part.filter((row) => peaks.has(row));
    kept.push(...(stays.length > 0 ? stays : part.slice(0, 1)));
  }
  return kept;
}

/** The rows where a line is lowest and highest. */
function ends(rows: readonly ChartRow[], line: number): readonly ChartRow[] {
  const value = (row: ChartRow) => row.values[line] ?? 0;
  const [first, ...others] = rows.filter((row) => row.values[line] !== null);
  if (!first) return [];
  const low = others.reduce((best, row) => (value(row) < value(best) ? row : best), first);
  return [low, others.reduce((best, row) => (value(row) > value(best) ? row : best), first)];
}

/** The shares of a whole, in the order of the rows. The smallest of many become one. */
export function largestSlices(rows: readonly ChartRow[], most: number): readonly ChartRow[] {
  const size = ({ values: [value] }: ChartRow) => value ?? 0;
  const known = rows.filter((row) => row.values[0] !== null);
  if (known.some((row) => size(row) < 0))
    throw new ChartProblem('Shares of a whole can’t be below zero. Use “type: bar”.');
  if (known.every((row) => size(row) === 0))
    throw new ChartProblem('There is nothing to share out: every number is 0.');
  if (known.length <= most) return known;
  const large = new Set(known.toSorted((a, b) => size(b) - size(a)).slice(0, most - 1));
  const small = known.filter((row) => !large.has(row));
  const sum = Number(small.reduce((total, row) => total + size(row), 0).toPrecision(12));
  const rest = { label: `${small.length} others`, at: 0, texts: [String(sum)], values: [sum] };
  return [...known.filter((row) => large.has(row)), rest];
}
