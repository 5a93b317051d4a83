import type { TaskActivityEntry } from '../../../src/bridge/records/tasks';
import {
  addDays,
  addMonths,
  daysInMonth,
  firstOfMonth,
  formatIsoDate,
  type IsoDate,
  isoDateParts,
  isRealDay,
  weekdayIndex,
} from '../../../src/shared/dates/days';

/** The day that many repeats after another. `meant` is its day of the month where a short month has cut that: see `meantDay`. */
export type Repeat = (day: IsoDate, steps: number, meant?: number) => IsoDate;

const dayOfMonth = (day: IsoDate) => isoDateParts(day)[2];
export const isLastOfMonth = (day: IsoDate) => dayOfMonth(day) === daysInMonth(day);

function sameDayLater(day: IsoDate, months: number, meant: number): IsoDate {
  const target = addMonths(firstOfMonth(day), months);
  const [year, month] = isoDateParts(target);
  return formatIsoDate(year, month, Math.min(meant, daysInMonth(target)));
}

/**
 * Which day of the month a date stands for, from the changes that led to it: the 28th of February may be the 31st of
 * January, moved on. Undefined when they don't tell.
 */
export function meantDay(day: IsoDate, key: string, log: readonly TaskActivityEntry[]): number | undefined {
  let earlier = day;
  for (const { key: changed, from, to } of log.toReversed()) {
    if (!isLastOfMonth(earlier)) break;
    const before = String(from).slice(0, 10);
    if (changed !== key || !String(to).startsWith(earlier) || !isRealDay(before)) continue;
    if (dayOfMonth(before) > dayOfMonth(day)) return dayOfMonth(before);
    earlier = before;
  }
  return !isLastOfMonth(earlier) && dayOfMonth(earlier) === dayOfMonth(day) ? dayOfMonth(day) : undefined;
}

/** A weekend counts as the Friday before it. */
function addWorkdays(day: IsoDate, steps: number): IsoDate {
  const weekday = weekdayIndex(day);
  const sinceMonday = Math.min(weekday, 4) + steps;
  return addDays(day, Math.floor(sinceMonday / 5) * 7 + (sinceMonday % 5) - weekday);
}

/** The values of `recurrence` that the host can count by. */
export const repeats: ReadonlyMap<string, Repeat> = new Map<string, Repeat>([
  ['daily', addDays],
  ['weekdays', addWorkdays],
  ['weekly', (day, steps) => addDays(day, steps * 7)],
  // The last day of a month stays the last.
  ['monthly', (day, steps, meant = isLastOfMonth(day) ? 31 : dayOfMonth(day)) => sameDayLater(day, steps, meant)],
  ['yearly', (day, steps, meant = dayOfMonth(day)) => sameDayLater(day, steps * 12, meant)],
]);

/** How many repeats bring a day past today; one at least. */
export function stepsPast(repeat: Repeat, day: IsoDate, today: IsoDate): number {
  let steps = 1;
  while (repeat(day, steps) <= today) steps++;
  return steps;
}
