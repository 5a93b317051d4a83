import { dayMs } from '../shared/dates/clockTexts';
import { dateFormatter } from '../shared/dates/dateFormatter';
import { today } from '../state/today';

/** Whoever draws by it is drawn again when the next day begins. */
function now(): number {
  void today.value;
  return Date.now();
}

const weekdayAndDay = { weekday: 'short', day: 'numeric', month: 'short' } as const;
const clock = dateFormatter(undefined, { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' });
const weekday = dateFormatter(undefined, { weekday: 'short' });
const localDay = dateFormatter(undefined, weekdayAndDay);
const dayOfThisYear = dateFormatter('en-GB', weekdayAndDay);
const dayOfOtherYear = dateFormatter('en-GB', { day: 'numeric', month: 'short', year: 'numeric' });

export const formatMailFullDate = dateFormatter(undefined, { dateStyle: 'full', timeStyle: 'short' });

/** "Sat 08:00", as the snooze presets show it. */
export const formatWeekdayTime = dateFormatter(undefined, { weekday: 'short', hour: '2-digit', minute: '2-digit' });

/** "Sat, 2 Jan, 08:00", as a scheduled send is confirmed. */
export const formatScheduledTime = dateFormatter(undefined, { ...weekdayAndDay, hour: '2-digit', minute: '2-digit' });

const isSameDay = (a: number, b: number) => new Date(a).toDateString() === new Date(b).toDateString();

/** When something will happen: the time, with as much of the day as is needed. */
export function formatMailTime(time: number, reference = now()): string {
  if (isSameDay(time, reference)) return clock(time);
  const isSoon = time > reference && time - reference < 6 * dayMs;
  return isSoon ? `${weekday(time)} ${clock(time)}` : `${localDay(time)}, ${clock(time)}`;
}

/** When a mail came: "09:12", "Wed 3 Jan" or "3 Jan 2024". */
export function formatMailDate(time: number, reference = now()): string {
  if (isSameDay(time, reference)) return clock(time);
  const isThisYear = new Date(time).getFullYear() === new Date(reference).getFullYear();
  return isThisYear ? dayOfThisYear(time).replaceAll(',', '') : dayOfOtherYear(time);
}

/** A full local hour, so many calendar days after the day of `now`. */
export function hourAfterDays(now: number, days: number, hour: number): number {
  const today = new Date(now);
  return new Date(today.getFullYear(), today.getMonth(), today.getDate() + days, hour).getTime();
}
