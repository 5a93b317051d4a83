import { amountOf, decimalMark, hasCurrency, likelyMark, parseNumber } from '../../../src/shared/text/writtenNumbers';

/** What stands before and after the numbers of a series, such as "€" or " kWh". */
export interface Unit {
  readonly before: string;
  readonly after: string;
}

export const noUnit: Unit = { before: '', after: '' };

export interface Amounts {
  /** Null for what is no number. */
  readonly values: readonly (number | null)[];
  /** None where the numbers don't agree. */
  readonly unit: Unit;
}

/** Beyond it, sums and differences would no longer be numbers. */
const largest = 1e300;

/** Reads numbers as people write them. Among those of a chart, "1,234" is 1234 where none tells otherwise. */
export function readAmounts(texts: readonly string[]): Amounts {
  const mark = decimalMark(texts) ?? likelyMark(texts.filter(hasCurrency)) ?? '.';
  const units = new Map<string, Unit>();
  const values = texts.map((text) => {
    const written = parseNumber(text);
    const value = written && amountOf(written, () => mark);
    if (value === null || Math.abs(value) > largest) return null;
    const { before, after } = written ?? noUnit;
    units.set(before + after, { before, after: after.replace(/^\s/, '\u00a0') });
    return value;
  });
  const [unit = noUnit, ...others] = units.values();
  return { values, unit: others.length === 0 ? unit : noUnit };
}
