/*
 * Pins the wording of times, dates and calendar titles, and the days that each view covers. The
 * expected texts, such as "Oct 7" and "07:05 AM", need a US English locale, since the formatters
 * use the default one.
 */
import { expect, test } from 'vitest';
import { type CalendarViewKind, rangeTitle, stepDate, viewRange } from './calendarRanges';
import { formatClock, formatTimeAgo } from './clockTexts';
import { longDateLabel, shortDateText, weekdayNames } from './dayLabels';

const second = 1000;
const hour = 3600 * second;
/**
 * Month 9 is October. Noon leaves room on both sides, so a clock change within the spans below
 * can't move a result to another date.
 */
const now = new Date(2026, 9, 14, 12).getTime();

// Whole spans of 24 hours are counted, not midnights: 40 hours round down to one day. A time in
// the future counts as "just now".
test.each([
  [59 * second, 'just now'],
  [-hour, 'just now'],
  [61 * second, '1 min ago'],
  [24 * hour - 60 * second, '23 h ago'],
  [25 * hour, 'yesterday'],
  [40 * hour, 'yesterday'],
  [7 * 24 * hour - hour, '6 days ago'],
  [7 * 24 * hour, 'Oct 7'],
  [365 * 24 * hour, 'Oct 14, 2025'],
])('%i ms ago reads "%s"', (passed, text) => expect(formatTimeAgo(now - passed, now)).toBe(text));

test.each([
  [0, '0:00'],
  [65.9, '1:05'],
  [3725, '1:02:05'],
  [-1, '0:00'],
  [Number.NaN, '0:00'],
  [Number.POSITIVE_INFINITY, '0:00'],
])('%d seconds of a recording read "%s"', (seconds, text) => expect(formatClock(seconds)).toBe(text));

// The time is shown as written, and the "Z" is not read, so 07:05 stays 07:05 in every time zone.
// 30 February would roll over into March, which is noticed, and the text comes back unchanged.
test.each([
  ['2026-03-05', 'Mar 5'],
  [' 2025-03-05 ', 'Mar 5, 2025'],
  ['2026-03-05T07:05:59Z', 'Mar 5, 07:05 AM'],
  ['2026-02-30', '2026-02-30'],
  ['next week', 'next week'],
])('the stored date "%s" reads "%s"', (stored, text) => expect(shortDateText(stored, now)).toBe(text));

// The weeks use the default start on Monday. 2026-01-01 is a Thursday, so its week begins in the
// year before and the title names both years.
test.each<[CalendarViewKind, string, string]>([
  ['day', '2026-03-02', 'Monday, 2 March 2026'],
  ['month', '2026-03-02', 'March 2026'],
  ['year', '2026-03-02', '2026'],
  ['week', '2026-06-03', 'Jun 1 – 7, 2026'],
  ['week', '2026-10-01', 'Sep 28 – Oct 4, 2026'],
  ['week', '2026-01-01', 'Dec 29, 2025 – Jan 4, 2026'],
])('the %s around %s is called "%s"', (view, day, title) => expect(rangeTitle(view, day)).toBe(title));

// February 2024 begins on a Thursday, so its grid starts on Monday 29 January and ends 41 days
// later, on 10 March.
test.each<[CalendarViewKind, string, string, string]>([
  ['3days', '2024-02-28', '2024-03-01', '2024-03-02'],
  ['2weeks', '2024-02-26', '2024-03-10', '2024-03-13'],
  ['month', '2024-01-29', '2024-03-10', '2024-03-28'],
  ['year', '2024-01-01', '2024-12-31', '2025-02-28'],
  ['agenda', '2024-02-28', '2024-03-12', '2024-03-13'],
  ['journal', '2024-02-15', '2024-02-28', '2024-03-13'],
])('the view "%s" of 28 February 2024 runs from %s to %s, the next one lies around %s', (view, from, to, next) => {
  expect(viewRange(view, '2024-02-28')).toEqual({ from, to });
  expect(stepDate(view, '2024-02-28', 1)).toBe(next);
});

test('weeks and days are named', () => {
  expect(weekdayNames('sunday')).toEqual(['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat']);
  expect(longDateLabel('2026-01-05')).toBe('Monday, 5 January');
});
