import type { BaseCell, LinkValue } from '../../../src/bridge/records/bases';
import { formulaTextLimit } from '../../../src/shared/fileLimits';
import { amountAlone, numberReader, withoutNoise } from '../../../src/shared/text/writtenNumbers';
import { isDateTime, isDay } from '../index/days';

const collator = new Intl.Collator('en', { numeric: true });
const numeral = /^[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?$/i;

export function isList(value: BaseCell): value is readonly BaseCell[] {
  return Array.isArray(value);
}

export function isLink(value: BaseCell): value is LinkValue {
  return typeof value === 'object' && value !== null && !isList(value);
}

type DateText = `${number}-${string}`;

/** A day, or a day with a time. */
export function isDate(value: BaseCell): value is DateText {
  return typeof value === 'string' && value[4] === '-' && (isDay(value) || isDateTime(value));
}

/** No value, no text or no items. Zero and false are values. */
export function isEmpty(value: BaseCell): boolean {
  return value === null || value === '' || (isList(value) && value.length === 0);
}

/** Whether a filter with this result keeps the row. */
export function isTruthy(value: BaseCell): boolean {
  return value === true || (value !== false && value !== 0 && !isEmpty(value));
}

/** The items of a list, or a single value as the only one. */
export function itemsOf(value: BaseCell): readonly BaseCell[] {
  return isList(value) ? value : isEmpty(value) ? [] : [value];
}

/** A value as people read it. */
export function textOf(value: BaseCell): string {
  if (typeof value === 'string') return value;
  if (value === null) return '';
  if (isList(value)) return listText(value);
  return isLink(value) ? (value.display ?? value.target) : String(value);
}

function listText(items: readonly BaseCell[]): string {
  let text = '';
  for (const [index, item] of items.entries()) {
    if (text.length > formulaTextLimit) break;
    text += (index > 0 ? ', ' : '') + textOf(item);
  }
  return text.slice(0, formulaTextLimit);
}

/** A number, also one written as text. Null for all else. */
export function numberOf(value: BaseCell): number | null {
  if (typeof value === 'number') return value;
  return typeof value === 'string' && numeral.test(value) ? Number(value) : null;
}

/** Reads the numbers of a column, null for all else. Amounts in texts are read as in a sheet. */
export function columnReader(column: readonly BaseCell[]): (value: BaseCell) => number | null {
  const read = numberReader(column.map((value) => [typeof value === 'string' ? value : '']));
  return (value) => (typeof value === 'string' ? read(value, 0) : numberOf(value));
}

/** The numbers of a column, null for all else. */
export function numbersIn(column: readonly BaseCell[]): (number | null)[] {
  return column.map(columnReader(column));
}

/** The number that a value is by itself, also "60,00 €"; else NaN. */
export function amountIn(value: BaseCell): number {
  return numberOf(value) ?? (typeof value === 'string' ? amountAlone(value) : null) ?? Number.NaN;
}

/** The numbers of a column that is sorted by them, as one with a number, or with nothing but amounts; null for any other. */
function comparedNumbers(values: readonly BaseCell[]): (number | null)[] | null {
  const numbers = numbersIn(values);
  const areNumbers =
    values.some((value) => typeof value === 'number') ||
    // Digits and points alone may be versions, where "1.10" follows "1.9".
    (values.some((value) => !/^[\d.]*$/.test(textOf(value))) &&
      values.every((value, at) => isEmpty(value) || numbers[at] !== null));
  return areNumbers ? numbers : null;
}

/** A computed number without the noise of binary fractions; null where there is none, as after a division by zero. */
export function computed(number: number): number | null {
  if (Number.isInteger(number)) return number;
  return Number.isFinite(number) ? withoutNoise(number) : null;
}

/** One text for all values that count as one in groups: two links to one note, for instance. */
export function identityOf(value: BaseCell): string {
  return isLink(value) ? `[[${value.resolved ?? value.target}]]` : textOf(value);
}

/** Letters with accents have two spellings, and some disks and sync tools change one into the other. */
function sameText(a: string, b: string): boolean {
  return a === b || a.normalize() === b.normalize();
}

/** What `==` means. The filter editor has only texts, so a text equals the number, truth value or link it spells. */
export function sameValue(a: BaseCell, b: BaseCell): boolean {
  if (a === b) return true;
  if (typeof a === 'string' && typeof b === 'string')
    return sameText(a, b) || (isDate(a) && isDate(b) && compareDates(a, b) === 0);
  // A box that was never ticked is unticked.
  if (isEmpty(a) || isEmpty(b)) return (isEmpty(a) || a === false) && (isEmpty(b) || b === false);
  if (isList(a) || isList(b)) {
    const [left, right] = [itemsOf(a), itemsOf(b)];
    return left.length === right.length && left.every((item, index) => sameValue(item, right[index] ?? null));
  }
  if (isLink(a)) return isLink(b) ? identityOf(a) === identityOf(b) : namesLink(textOf(b), a);
  if (isLink(b)) return namesLink(textOf(a), b);
  return typeof a === 'number' || typeof b === 'number' ? amountIn(a) === amountIn(b) : String(a) === String(b);
}

function namesLink(text: string, { target, display, resolved }: LinkValue): boolean {
  return [target, display, resolved].some((name) => typeof name === 'string' && sameText(text, name));
}

/** What `<` and its kin mean: below, at or above zero, as in a sorted column, and NaN where two values have no order. */
export function compareValues(a: BaseCell, b: BaseCell): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b;
  if (isEmpty(a) || isEmpty(b)) return Number.NaN;
  const [left, right] = [textOf(a), textOf(b)];
  if (isDate(left) || isDate(right)) return isDate(left) && isDate(right) ? compareDates(left, right) : Number.NaN;
  if (typeof a === 'number' || typeof b === 'number') return amountIn(a) - amountIn(b);
  const numbers = comparedNumbers([a, b]);
  return numbers ? (numbers[0] ?? Number.NaN) - (numbers[1] ?? Number.NaN) : collator.compare(left, right);
}

/** Where a day meets a date-time, only the days are compared. */
function compareDates(a: string, b: string): number {
  const length = Math.min(a.length, b.length);
  const [left, right] = [a.slice(0, length).replace(' ', 'T'), b.slice(0, length).replace(' ', 'T')];
  return left < right ? -1 : left > right ? 1 : 0;
}

/** A value made ready for many comparisons; null when it is empty. */
export type SortKey = number | string | null;

/** The keys of a column. Among numbers, a text that spells one is one; so are all texts of a column of amounts. */
export function sortKeys(values: readonly BaseCell[]): SortKey[] {
  const numbers = comparedNumbers(values);
  return values.map((value, at) => numbers?.[at] ?? sortKey(value));
}

function sortKey(value: BaseCell): SortKey {
  if (typeof value === 'number') return value;
  if (typeof value === 'boolean') return Number(value);
  if (isEmpty(value)) return null;
  return isDate(value) ? value.replace(' ', 'T') : textOf(value);
}

/** Numbers before texts. `direction` is 1 or -1; empty values come last in both. */
export function compareKeys(a: SortKey, b: SortKey, direction: number): number {
  if (a === b) return 0;
  if (a === null || b === null) return a === null ? 1 : -1;
  if (typeof a === 'number') return typeof b === 'number' ? direction * (a - b) : -direction;
  return typeof b === 'number' ? direction : direction * collator.compare(a, b);
}
