import { todayIso } from './days';

/** A moment as a `datetime-local` input holds it: "2026-03-05T08:00", in local time. */
export function dateTimeInputText(time: number): string {
  const date = new Date(time);
  const clock = [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0'));
  return `${todayIso(date)}T${clock.join(':')}`;
}

/** The moment that such an input holds; null while it is empty or unreadable. */
export function parseDateTimeInput(text: string): number | null {
  const time = /^\d{4,}-\d\d-\d\dT\d\d:\d\d/.test(text) ? new Date(text).getTime() : Number.NaN;
  return Number.isNaN(time) ? null : time;
}
