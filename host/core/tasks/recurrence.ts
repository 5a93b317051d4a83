import { addDays, addMonths, type IsoDate, weekdayIndex } from '../../../src/shared/dates/days';

/** The day that many repeats after another. */
export type Repeat = (day: IsoDate, steps: number) => IsoDate;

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
  ['monthly', addMonths],
  ['yearly', (day, steps) => addMonths(day, steps * 12)],
]);

/** How many repeats bring a day past today; one at least. */
export function stepsPast(repeat: Repeat, day: IsoDate, today: IsoDate): number {
  let steps = 1;
  while (repeat(day, steps) <= today) steps++;
  return steps;
}
