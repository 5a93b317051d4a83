import { quantile } from './samples';

/** One line of the table. */
export interface Result {
  /** What of the measured thing this is. */
  readonly name: string;
  readonly unit: string;
  readonly ours: readonly number[];
  /** What ours is compared with, measured in turn with it. */
  readonly peer?: readonly number[];
  /** What ours may be at most, or how many times as much as the peer. */
  readonly limit: { readonly most: number } | { readonly ratio: number };
}

type Verdict = 'yes' | 'unclear' | 'NO';

/** With the width that each takes: a row is printed before the next one is known. */
const columns = { '': 66, ours: 12, peer: 12, ratio: 7, limit: 7, ok: 7 } as const;
const widths = Object.values(columns);

export function printHead(): void {
  printCells(Object.keys(columns));
}

export function printRow(result: Result): void {
  printCells(cellsOf(result));
}

/** Names to the left, numbers to the right. */
function printCells([name = '', ...numbers]: readonly string[]): void {
  const cells = numbers.map((cell, index) => cell.padStart(widths[index + 1] ?? 0));
  console.log([name.padEnd(widths[0] ?? 0), ...cells].join('  '));
}

function cellsOf(result: Result): string[] {
  const { name, unit, ours, peer, limit } = result;
  return [
    name,
    figure(ours, unit),
    peer ? figure(peer, unit) : '–',
    peer ? `${quantile(ratios(ours, peer), 0.5).toFixed(2)}×` : '–',
    'ratio' in limit ? `${limit.ratio}×` : `${limit.most} ${unit}`,
    verdictOn(result),
  ];
}

/** The median, and how far half of the values lie from each other. */
function figure(values: readonly number[], unit: string): string {
  const spread = (quantile(values, 0.75) - quantile(values, 0.25)) / 2;
  return `${rounded(quantile(values, 0.5))} ${unit}${values.length > 1 ? ` ±${rounded(spread)}` : ''}`;
}

function rounded(value: number): string {
  return value.toFixed(value < 20 && !Number.isInteger(value) ? 1 : 0);
}

/** A limit is clearly missed when three quarters of the values lie above it by a tenth. What is exact has no margin. */
export function verdictOn({ ours, peer = [], limit }: Result): Verdict {
  const [values, most] = 'ratio' in limit ? [ratios(ours, peer), limit.ratio] : [ours, limit.most];
  if (quantile(values, 0.5) <= most) return 'yes';
  const margin = values.length > 1 ? 1.1 : 1;
  return quantile(values, 0.25) <= margin * most ? 'unclear' : 'NO';
}

function ratios(ours: readonly number[], peer: readonly number[]): number[] {
  return ours.map((value, index) => value / (peer[index] ?? Number.NaN));
}
