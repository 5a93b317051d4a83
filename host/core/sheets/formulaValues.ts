import * as library from '@formulajs/formulajs';
import { dayMs } from '../../../src/shared/dates/clockTexts';
import { withoutNoise } from '../../../src/shared/text/writtenNumbers';

/** Null is an empty cell. */
export type Scalar = string | number | boolean | Date | Error | null;

export type Value = Scalar | readonly (readonly Scalar[])[];

/** Formula.js knows its errors by identity, so these are the only ones in use. */
export const errors = library.utils.errors;

const textLimit = 32_767;

/** Whatever a function answered, as one value that a cell can hold. Of several, that is the first. */
export function scalarOf(value: unknown): Scalar {
  if (Array.isArray(value)) return scalarOf(value[0]);
  if (typeof value === 'number') return Number.isFinite(value) ? value : errors.num;
  if (typeof value === 'string') return value.length > textLimit ? errors.value : value;
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? errors.value : value;
  return typeof value === 'boolean' || value instanceof Error ? value : null;
}

/** Numbers lose the noise of binary fractions; dates are written year first. */
export function shownValue(value: Scalar): string {
  if (value instanceof Error) return value.message;
  if (value instanceof Date) {
    return new Date(clockMs(value)).toISOString().slice(0, 16).replace('T00:00', '').replace('T', ' ');
  }
  if (typeof value === 'number') return String(withoutNoise(value));
  return typeof value === 'boolean' ? String(value).toUpperCase() : (value ?? '');
}

const numberOf = (value: Scalar): number =>
  value instanceof Date ? library.utils.date.dateToSerial(value) : Number(value);

/** A date, also one that was typed as "2026-10-01" or "2026-10-01 17:30". */
function dateIn(value: Scalar): Date | null {
  if (value instanceof Date) return value;
  const [, day, monthDay, time = '00:00'] =
    /^(\d{4}-\d\d-(\d\d))(?:[ T](\d\d:\d\d(?::\d\d)?))?$/.exec(typeof value === 'string' ? value : '') ?? [];
  const date = new Date(`${day}T${time}`);
  return date.getDate() === Number(monthDay) ? date : null;
}

/** The milliseconds by calendar and clock: some days last 23 hours. */
const clockMs = (date: Date): number => date.getTime() - date.getTimezoneOffset() * 60_000;

/** Text without a zone is read as local time. */
const dateAt = (ms: number): Date => new Date(new Date(Math.round(ms)).toISOString().slice(0, -1));

/** Numbers come before texts, and texts compare whatever their case. */
function compare(left: Scalar, right: Scalar): number {
  const [from, to] = [left, right].some((value) => value instanceof Date) ? [dateIn(left), dateIn(right)] : [];
  if (from && to) return clockMs(from) - clockMs(to);
  if (typeof left !== 'string' && typeof right !== 'string') return numberOf(left) - numberOf(right);
  if (typeof (left ?? '') !== typeof (right ?? '')) return typeof left === 'string' ? 1 : -1;
  return shownValue(left).localeCompare(shownValue(right), 'en', { sensitivity: 'accent' });
}

type Operator = (left: Scalar, right: Scalar) => Scalar;

function arithmetic(compute: (left: number, right: number) => Scalar): Operator {
  return (left, right) => {
    const [a, b] = [numberOf(left), numberOf(right)];
    return Number.isNaN(a) || Number.isNaN(b) ? errors.value : compute(a, b);
  };
}

/** A date and a number of days give a date, two dates the days between them. */
function withDates(sign: 1 | -1): Operator {
  const add = arithmetic((a, b) => a + sign * b);
  return (left, right) => {
    const [from, to] = [dateIn(left), dateIn(right)];
    if (from && to && sign < 0) return (clockMs(from) - clockMs(to)) / dayMs;
    const [date, days] = from ? [from, sign * numberOf(right)] : [sign > 0 ? to : null, numberOf(left)];
    return date && Number.isFinite(days) ? dateAt(clockMs(date) + days * dayMs) : add(left, right);
  };
}

const operators: Readonly<Record<string, Operator>> = {
  '+': withDates(1),
  '-': withDates(-1),
  '*': arithmetic((a, b) => a * b),
  '/': arithmetic((a, b) => (b === 0 ? errors.div0 : a / b)),
  '^': arithmetic((a, b) => a ** b),
  '&': (a, b) => shownValue(a) + shownValue(b),
  '=': (a, b) => compare(a, b) === 0,
  '<>': (a, b) => compare(a, b) !== 0,
  '<': (a, b) => compare(a, b) < 0,
  '>': (a, b) => compare(a, b) > 0,
  '<=': (a, b) => compare(a, b) <= 0,
  '>=': (a, b) => compare(a, b) >= 0,
};

/** Ranges are taken cell by cell, as `SUM(A1:A9*B1:B9)` needs it. */
export function applyOperator(operator: string, left: Value, right: Value): Value {
  const apply = (a: Scalar, b: Scalar) => {
    if (a instanceof Error) return a;
    return b instanceof Error ? b : scalarOf(operators[operator]?.(a, b) ?? errors.value);
  };
  const at = (value: Value, row: number, col: number) => scalarOf(Array.isArray(value) ? value[row]?.[col] : value);
  const shape: readonly (readonly Scalar[])[] | undefined = [left, right].find(Array.isArray);
  if (!shape) return apply(scalarOf(left), scalarOf(right));
  return shape.map((cells, row) => cells.map((_, col) => apply(at(left, row, col), at(right, row, col))));
}

/** Functions that loop as often as an argument says, and how large that may be. */
const argumentLimits: readonly (readonly [names: RegExp, limit: number])[] = [
  [/^(MUNIT|EXPAND|WRAP)/, 1000],
  [
    /^(FACT|COMBIN|PERMUT|MULTINOMIAL|REPT|BASE|ROMAN|BESSEL|BINOM|CRITBINOM|NEGBINOM|GAMMA\.?(DIST|INV)|HYPGEOM|POISSON)/,
    100_000,
  ],
  [/^(WORKDAY|NETWORKDAYS|CUMIPMT|CUMPRINC|D?DB$)/, 10_000_000],
];

/** Where the first text stands that fits a pattern: "?" is any character, "*" any run, and "~" makes the next a plain one. */
function matchText(pattern: string, values: Value | undefined): Scalar {
  const runs = [''];
  for (const [token] of pattern.matchAll(/~[*?~]|./gs)) {
    if (token === '*') runs.push('');
    else runs[runs.length - 1] += token === '?' ? '.' : token.slice(-1).replace(/[^\w\s]/, '\\$&');
  }
  const [first, ...later] = runs;
  const last = later.pop();
  // A lookahead gives nothing back, so each run is sought once.
  const middle = later.map((run, index) => `(?=(.*?${run}))(?:\\${index + 1})`).join('');
  const fitting = new RegExp(`^${first}${middle}${last === undefined ? '' : `.*${last}`}$`, 'is');
  return [values].flat(2).findIndex((value) => typeof value === 'string' && fitting.test(value)) + 1 || errors.na;
}

/** The functions that add up ranges, and whether an argument is one of those. */
const summing: Readonly<Record<string, (index: number, values: readonly (Value | undefined)[]) => boolean>> = {
  SUM: () => true,
  SUMIF: (index, values) => index === (values[2] === undefined ? 0 : 2),
  SUBTOTAL: (index, [kind]) => index > 0 && (kind === 9 || kind === 109),
  AGGREGATE: (index, [kind]) => index > 1 && kind === 9,
};

/** Formula.js 4 adds the digits that a text begins with; remove once its SUM leaves texts of ranges out. */
function withoutSummedTexts(name: string, values: readonly (Value | undefined)[]): readonly (Value | undefined)[] {
  const isSummed = Object.hasOwn(summing, name) ? summing[name] : undefined;
  if (!isSummed) return values;
  const noText = (value: Scalar) => (typeof value === 'string' ? null : value);
  return values.map((value, index) =>
    Array.isArray(value) && isSummed(index, values) ? value.map((row: readonly Scalar[]) => row.map(noText)) : value,
  );
}

/** Calls a function of Formula.js. Only names in capitals are looked up, so a formula reaches nothing else. */
export function callFunction(name: string, values: readonly (Value | undefined)[]): Value {
  const upper = name.toUpperCase();
  // Formula.js 4 runs the sought text as a regular expression, which may never end; remove once it escapes it.
  if (upper === 'MATCH' && typeof values[0] === 'string' && values[2] === 0) return matchText(values[0], values[1]);
  const member = (owner: unknown, key: string): unknown =>
    Object.hasOwn(Object(owner), key) ? Reflect.get(Object(owner), key) : undefined;
  const found = upper.split('.').reduce(member, library);
  if (typeof found !== 'function') return errors.name;
  const limit = argumentLimits.find(([names]) => names.test(upper))?.[1];
  const isTooLarge = (value: unknown) => !(value instanceof Date) && Math.abs(Number(value)) > (limit ?? 0);
  if (limit && values.flat(2).some(isTooLarge)) return errors.num;
  const answer: unknown = found(...withoutSummedTexts(upper, values));
  return Array.isArray(answer) ? answer.map((row) => [row].flat().map(scalarOf)) : scalarOf(answer);
}
