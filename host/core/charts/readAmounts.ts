import { hasDecimalComma } from '../../../src/shared/text/decimalComma';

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

const plainNumber = /^-?\d{1,15}(?:\.\d+)?$/;
const writtenNumber = new RegExp(
  [
    '^(?<sign>[-+\u2212]?)\\s?(?<before>[A-Z]{0,3}\\p{Sc}|[A-Z]{3}(?=\\s)|)\\s?(?<innerSign>[-+\u2212]?)',
    "(?<digits>\\d+(?:[\\s.,'’]\\d{3})*(?:[.,]\\d+)?|[.,]\\d+)(?<exponent>[eE][-+]?\\d{1,3}|)",
    '(?<after>\\s?[\\p{L}\\p{Sc}%‰°][^\\d\\p{Cc}]{0,15}|)$',
  ].join(''),
  'u',
);

/** Reads numbers as people write them: with a unit, thousands in groups, and a point or a comma before the decimals. */
export function readAmounts(texts: readonly string[]): Amounts {
  const odd = texts.filter((text) => !plainNumber.test(text));
  const decimal = hasDecimalComma(odd) ? ',' : '.';
  const units = new Map<string, Unit>(odd.length < texts.length ? [['', noUnit]] : []);
  const values = texts.map((text) => {
    if (decimal === '.' && plainNumber.test(text)) return Number(text);
    const {
      sign,
      innerSign,
      before = '',
      digits = '',
      exponent = '',
      after = '',
    } = writtenNumber.exec(text)?.groups ?? {};
    const size = Number(plainDigits(digits, decimal) + exponent);
    if (digits === '' || size > largest) return null;
    units.set(before + after, { before, after: after.replace(/^\s/, '\u00a0') });
    return /[-\u2212]/.test(`${sign}${innerSign}`) ? -size : size;
  });
  const [unit = noUnit, ...others] = units.values();
  return { values, unit: others.length === 0 ? unit : noUnit };
}

/** Everything but digits and the decimal sign only parts groups. */
function plainDigits(digits: string, decimal: string): string {
  return digits.replace(/\D/g, (mark) => (mark === decimal ? '.' : ''));
}
