import type { Unit } from './readAmounts';

/** The range that an axis covers, from its first tick to its last. */
export interface ValueScale {
  readonly ticks: readonly number[];
  /** Where a value lies between the first tick and the last, in percent. */
  place(value: number): number;
}

/** A scale over round numbers that holds all values. Without `fromZero` it holds zero only where that isn't far off. */
export function valueScale(values: readonly number[], fromZero: boolean): ValueScale {
  let least = values.reduce((a, b) => Math.min(a, b), values[0] ?? 0);
  let most = values.reduce((a, b) => Math.max(a, b), values[0] ?? 0);
  const range = most - least;
  const nearest = Math.min(Math.abs(least), Math.abs(most));
  if (fromZero || nearest <= range || range < nearest * 1e-9) {
    least = Math.min(least, 0);
    most = Math.max(most, 0);
  }
  if (most - least < 1e-290) most = least + 1;
  const step = roundStep((most - least) / 4);
  const first = Math.floor(least / step);
  const last = Math.ceil(most / step);
  const ticks = Array.from({ length: last - first + 1 }, (_, index) => plain((first + index) * step));
  return { ticks, place: (value) => ((value / step - first) / (last - first)) * 100 };
}

/** The next of 1, 2, 5, 10, 20, 25, 50, 100 … */
function roundStep(rough: number): number {
  const power = 10 ** Math.floor(Math.log10(rough));
  const steps = power >= 10 ? [1, 2, 2.5, 5, 10] : [1, 2, 5, 10];
  return plain(power * (steps.find((step) => step * power >= rough * (1 - 1e-9)) ?? 10));
}

const scales = [
  [1e12, 'tn'],
  [1e9, 'bn'],
  [1e6, 'M'],
  [1e3, 'k'],
] as const;

/** Ticks as short as they can be told apart. A unit that takes room stands at the last one only. */
export function tickTexts(ticks: readonly number[], { before, after }: Unit): string[] {
  const largest = Math.max(...ticks.map(Math.abs));
  return ticks.map((tick, index) => {
    const isUnitShown = after.length === 1 || index === ticks.length - 1;
    return `${tick < 0 ? '\u2212' : ''}${before}${sizeText(Math.abs(tick), largest)}${isUnitShown ? after : ''}`;
  });
}

function sizeText(size: number, largest: number): string {
  if (size === 0) return '0';
  if (largest >= 1e15 || largest < 1e-3) return size.toExponential().replace('+', '');
  const [scale, name] = (largest >= 1e4 && scales.find(([least]) => size >= least)) || [1, ''];
  return `${plain(size / scale)}${name}`;
}

/** Without the dust that fractions leave behind. */
function plain(value: number): number {
  return Number(value.toPrecision(12));
}
