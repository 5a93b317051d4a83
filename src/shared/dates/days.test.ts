/*
 * Pins the arithmetic on days held as text: leap years, month ends, week starts and clock changes.
 */
import { expect, test } from 'vitest';
import {
  addDays,
  addMonths,
  daysBetween,
  daysInMonth,
  daysInRange,
  monthGridRange,
  startOfWeek,
  todayIso,
} from './days';

// The row for the year 99 guards against date functions that read years below 100 as 19xx.
test.each([
  ['2024-02-28', 1, '2024-02-29'],
  ['2024-02-28', 2, '2024-03-01'],
  ['2024-01-01', -1, '2023-12-31'],
  ['0099-12-31', 1, '0100-01-01'],
])('%s and %i days is %s', (day, count, result) => {
  expect(addDays(day, count)).toBe(result);
  expect(daysBetween(day, result)).toBe(count);
});

// A day that the target month lacks becomes its last one. Going back three months from March 2024
// must also lower the year.
test.each([
  ['2024-01-31', 1, '2024-02-29'],
  ['2023-01-31', 1, '2023-02-28'],
  ['2024-03-15', -3, '2023-12-15'],
  ['2024-02-29', 12, '2025-02-28'],
])('%s and %i months is %s', (day, count, result) => expect(addMonths(day, count)).toBe(result));

test('a clock change does not shift a day', () => {
  // Somewhere between these the clocks change, wherever the device is.
  expect(daysInRange({ from: '2024-03-01', to: '2024-11-30' })).toHaveLength(275);
  // One less than the 275 above, because a range includes both of its ends.
  expect(daysBetween('2024-03-01', '2024-11-30')).toBe(274);
});

test('weeks begin on the day that the user chose', () => {
  // 2 June 2024 is a Sunday: the last day of a week from Monday, the first of one from Sunday.
  expect(startOfWeek('2024-06-02', 'monday')).toBe('2024-05-27');
  expect(startOfWeek('2024-06-02', 'sunday')).toBe('2024-06-02');
  expect(monthGridRange('2024-06-15', 'monday')).toEqual({ from: '2024-05-27', to: '2024-07-07' });
});

test('months have their lengths, ranges that end too early have no days, and today is the local day', () => {
  // 2100 is no leap year, as it divides by 100 but not by 400.
  expect(['2024-02-01', '2023-02-01', '2100-02-01', '2024-12-01'].map(daysInMonth)).toEqual([29, 28, 28, 31]);
  expect(daysInRange({ from: '2024-06-02', to: '2024-06-01' })).toEqual([]);
  expect(todayIso(new Date(2024, 0, 5, 23, 59))).toBe('2024-01-05');
});
