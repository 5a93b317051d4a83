import { timeFields } from './dateStamps';
import { todayIso } from './days';

/** A moment as a `datetime-local` input holds it: "2026-03-05T08:00", in local time. */
export function dateTimeInputText(time: number): string {
  const date = new Date(time);
  return `${todayIso(date)}T${timeFields(date).slice(0, 2).join(':')}`;
}

/** The moment that such an input holds; null while it is empty or unreadable. */
export function parseDateTimeInput(text: string): number | null {
  const time = /^\d{4,}-\d\d-\d\dT\d\d:\d\d/.test(text) ? new Date(text).getTime() : Number.NaN;
  return Number.isNaN(time) ? null : time;
}
