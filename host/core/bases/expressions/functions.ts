import type { BaseCell } from '../../../../src/bridge/records/bases';
import { addDays, daysBetween, todayIso } from '../../../../src/shared/dates/days';
import { formulaTextLimit } from '../../../../src/shared/fileLimits';
import { stripFragment } from '../../../../src/shared/text/linkText';
import { nameKey } from '../../../../src/shared/text/searchKey';
import { isWrittenAmount } from '../../../../src/shared/text/writtenNumbers';
import type { NoteIndex } from '../../index/noteIndex';
import {
  amountIn,
  compareValues,
  computed,
  isDate,
  isEmpty,
  isLink,
  isList,
  isTruthy,
  itemsOf,
  sameValue,
  textOf,
} from '../cellValues';
import type { FileRow } from '../fileRows';
import { localDateTime } from '../rowValues';

/** An expression made ready: its value for a row. */
export type Getter = (row: FileRow) => BaseCell;

/** Makes a getter from those of the arguments. Arguments that may be left out are empty then. */
export interface Builtin {
  readonly least: number;
  readonly most: number;
  readonly make: (a: Getter, b: Getter, c: Getter) => Getter;
}

/** Days that a date can be moved by, and still be one. */
const farthestDays = 500_000;

function builtin(least: number, most: number, make: Builtin['make']): Builtin {
  return { least, most, make };
}

function ofOne(apply: (a: BaseCell) => BaseCell): Builtin {
  return builtin(1, 1, (a) => (row) => apply(a(row)));
}

function ofTwo(apply: (a: BaseCell, b: BaseCell) => BaseCell, least = 2): Builtin {
  return builtin(least, 2, (a, b) => (row) => apply(a(row), b(row)));
}

function constant(read: () => BaseCell): Builtin {
  return builtin(0, 0, () => {
    const value = read();
    return () => value;
  });
}

function calculate(a: BaseCell, b: BaseCell, apply: (a: number, b: number) => number): BaseCell {
  return computed(apply(amountIn(a), amountIn(b)));
}

function moved(date: string, days: number): BaseCell {
  return Math.abs(days) <= farthestDays ? addDays(date.slice(0, 10), Math.trunc(days)) + date.slice(10) : null;
}

/**
 * Whether it is to be added up, also as a text. "0042" and "+49" are codes, and "2026-" goes on. Of "€ 1.250" alone nobody
 * can tell the value: its sum is empty.
 */
function isAmount(value: BaseCell): boolean {
  if (typeof value !== 'string') return typeof value === 'number';
  return isWrittenAmount(value) && !/^[0+]\d+$|\d-$/.test(value);
}

/** A number that was typed into an empty cell is a text. */
function plus(a: BaseCell, b: BaseCell): BaseCell {
  return isAmount(a) && isAmount(b) ? calculate(a, b, (x, y) => x + y) : joined(a, b);
}

function joined(a: BaseCell, b: BaseCell): BaseCell {
  if (isDate(a) && isAmount(b)) return moved(a, amountIn(b));
  const isSum = (a === null || typeof a === 'number') && (b === null || typeof b === 'number');
  return isSum ? calculate(a, b, (x, y) => x + y) : (textOf(a) + textOf(b)).slice(0, formulaTextLimit);
}

function minus(a: BaseCell, b: BaseCell): BaseCell {
  if (!isDate(a)) return calculate(a, b, (x, y) => x - y);
  if (isDate(b)) return daysBetween(b.slice(0, 10), a.slice(0, 10));
  return isAmount(b) ? moved(a, -amountIn(b)) : null;
}

function lower(value: BaseCell): string {
  return nameKey(textOf(value));
}

/** A list holds one of the wanted values; a text holds the wanted one, in any case of its letters. */
export function contains(value: BaseCell, wanted: BaseCell): boolean {
  if (!isList(value)) return value !== null && lower(value).includes(lower(wanted));
  return itemsOf(wanted).some((one) => value.some((item) => sameValue(item, one)));
}

function rounded(value: BaseCell, places: BaseCell): BaseCell {
  return calculate(value, places ?? 0, (number, digits) => Math.round(number * 10 ** digits) / 10 ** digits);
}

/** Operators, and what is called by its name alone. Dates are counted in days. */
export const functions: ReadonlyMap<string, Builtin> = new Map(
  Object.entries({
    '||': builtin(2, 2, (a, b) => (row) => isTruthy(a(row)) || isTruthy(b(row))),
    '&&': builtin(2, 2, (a, b) => (row) => isTruthy(a(row)) && isTruthy(b(row))),
    '!': ofOne((a) => !isTruthy(a)),
    '==': ofTwo(sameValue),
    '!=': ofTwo((a, b) => !sameValue(a, b)),
    '<': ofTwo((a, b) => compareValues(a, b) < 0),
    '<=': ofTwo((a, b) => compareValues(a, b) <= 0),
    '>': ofTwo((a, b) => compareValues(a, b) > 0),
    '>=': ofTwo((a, b) => compareValues(a, b) >= 0),
    '+': ofTwo(plus),
    '-': ofTwo(minus),
    '*': ofTwo((a, b) => calculate(a, b, (x, y) => x * y)),
    '/': ofTwo((a, b) => calculate(a, b, (x, y) => x / y)),
    '%': ofTwo((a, b) => calculate(a, b, (x, y) => x % y)),
    if: builtin(2, 3, (test, yes, no) => (row) => (isTruthy(test(row)) ? yes(row) : no(row))),
    date: ofOne((a) => (isEmpty(a) ? null : textOf(a))),
    today: constant(() => todayIso()),
    now: constant(() => localDateTime(Date.now())),
  }),
);

/** What `+` does beside a quoted text, as in `year + "-" + month`: there it adds up no texts, only numbers. */
export const join = ofTwo(joined);

/** What is called on a value, which is the first argument. */
export const methods: ReadonlyMap<string, Builtin> = new Map(
  Object.entries({
    contains: ofTwo(contains),
    startsWith: ofTwo((a, b) => itemsOf(a).some((item) => lower(item).startsWith(lower(b)))),
    endsWith: ofTwo((a, b) => itemsOf(a).some((item) => lower(item).endsWith(lower(b)))),
    isEmpty: ofOne(isEmpty),
    lower: ofOne((a) => (a === null ? null : lower(a))),
    round: ofTwo(rounded, 1),
  }),
);

/** Makes the test for one wanted value. */
type FileTest = (wanted: BaseCell, index: NoteIndex) => (row: FileRow) => boolean;

/** What is called on a file. Tags and folders include those below them. */
export const fileTests: ReadonlyMap<string, FileTest> = new Map(
  Object.entries<FileTest>({
    hasTag(wanted) {
      const tag = lower(wanted).replace(/^#/, '');
      const isIt = (other: string) => `${nameKey(other)}/`.startsWith(`${tag}/`);
      return ({ facts }) => facts.tags.some(isIt);
    },
    inFolder(wanted) {
      const start = textOf(wanted)
        .split('/')
        .filter(Boolean)
        .map((name) => `${name}/`)
        .join('');
      return ({ path }) => path.startsWith(start);
    },
    hasLink(wanted, index) {
      const meant = (target: string, from?: string) => index.find(stripFragment(target), from) ?? stripFragment(target);
      const file = isLink(wanted) ? (wanted.resolved ?? stripFragment(wanted.target)) : meant(textOf(wanted));
      return ({ path, facts }) => file !== '' && facts.links.some(({ target }) => meant(target, path) === file);
    },
  }),
);
