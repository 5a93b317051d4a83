/*
 * Condenses the cells under a column into one value. A summary works in two steps: given the whole
 * column it returns a function, which can then be run on any group of its cells. The numeric ones
 * fix how numbers are read in the first step and share that reader between groups. Counts and date
 * summaries ignore the column and look only at the cells they get.
 */
import type { BaseCell } from '../../../src/bridge/records/bases';
import { daysBetween } from '../../../src/shared/dates/days';
import { columnReader, computed, identityOf, isDate, isEmpty, itemsOf } from './cellValues';

/** Made for a column, it summarises any of its cells: those of one group may not tell whether "1.255" has thousands. */
export type Summary = (column: readonly BaseCell[]) => (cells: readonly BaseCell[]) => BaseCell;

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
const mean = (numbers: readonly number[]) => sum(numbers) / numbers.length;
/**
 * Without a start value `reduce` throws on an empty list, and `mean` would give NaN, so
 * `ofNumbers` calls these only with at least one number.
 */
const least = (numbers: readonly number[]) => numbers.reduce((a, b) => Math.min(a, b));
const most = (numbers: readonly number[]) => numbers.reduce((a, b) => Math.max(a, b));

function median(numbers: readonly number[]): number {
  const middle = (numbers.length - 1) / 2;
  // Four numbers give a middle of 1.5 and the slice 1 to 3, the two inner ones; five give 2 and
  // the slice 2 to 3, a single one. `toSorted` leaves the caller's list in order.
  return mean(numbers.toSorted((a, b) => a - b).slice(Math.floor(middle), Math.ceil(middle) + 1));
}

function deviation(numbers: readonly number[]): number {
  const centre = mean(numbers);
  // Divides by the full count, not by one less: 2 and 4 give 1, and a single number gives 0.
  return Math.sqrt(mean(numbers.map((number) => (number - centre) ** 2)));
}

/** Cells that hold no number are left out; without any there is no summary. */
function ofNumbers(summarise: (numbers: readonly number[]) => number): Summary {
  return (column) => {
    const read = columnReader(column);
    return (cells) => {
      const numbers = cells.map(read).filter((number) => number !== null);
      return numbers.length > 0 ? computed(summarise(numbers)) : null;
    };
  };
}

function counting(counts: (cell: BaseCell) => boolean): Summary {
  return () => (cells) => cells.filter(counts).length;
}

function sortedDates(cells: readonly BaseCell[]): string[] {
  // `filter` has made a new array, so sorting in place leaves the cells alone. The order is that
  // of text.
  return cells.filter(isDate).sort();
}

function daysSpanned(cells: readonly BaseCell[]): BaseCell {
  // Cut to the day, so times of day don't count. With one date, first and last are the same; with
  // none both are undefined and the answer is null.
  const days = sortedDates(cells).map((date) => date.slice(0, 10));
  const [first, last] = [days[0], days.at(-1)];
  return first && last ? daysBetween(first, last) : null;
}

/** What can stand under a column, by its name in lower case. */
export const summaries: ReadonlyMap<string, Summary> = new Map(
  Object.entries<Summary>({
    average: ofNumbers(mean),
    min: ofNumbers(least),
    max: ofNumbers(most),
    sum: ofNumbers(sum),
    median: ofNumbers(median),
    stddev: ofNumbers(deviation),
    range: (column) => {
      const ofAll = ofNumbers((numbers) => most(numbers) - least(numbers))(column);
      // Only null falls through to the dates: a numeric range of 0 stands, and one readable number
      // in a group is enough to leave its dates out.
      return (cells) => ofAll(cells) ?? daysSpanned(cells);
    },
    earliest: () => (cells) => sortedDates(cells)[0] ?? null,
    latest: () => (cells) => sortedDates(cells).at(-1) ?? null,
    checked: counting((cell) => cell === true),
    unchecked: counting((cell) => cell === false || isEmpty(cell)),
    empty: counting(isEmpty),
    filled: counting((cell) => !isEmpty(cell)),
    // A Set tells objects apart by reference, so items are compared by their identity instead.
    unique: () => (cells) => new Set(cells.flatMap(itemsOf).map(identityOf)).size,
  }),
);
