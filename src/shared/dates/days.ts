import { digits } from './dateStamps';

/**
 * A calendar day as YYYY-MM-DD. All arithmetic goes by whole days without a time zone, so no clock change can shift
 * one; days compare as text.
 */
export type IsoDate = string;

export type WeekStart = 'monday' | 'sunday';

/** A range of days, both ends included. */
export interface DateRange {
  readonly from: IsoDate;
  readonly to: IsoDate;
}

const dayMs = 86_400_000;

/** The form of a day; "2026-02-31" has it too. */
export const isoDatePattern = /^\d{4}-\d{2}-\d{2}$/;

/** Whether a text is a day that the calendar has. Only those can be computed with. */
export function isRealDay(text: string | null): boolean {
  if (text === null || !isoDatePattern.test(text)) return false;
  const [year, month, day] = isoDateParts(text);
  return month >= 1 && month <= 12 && day >= 1 && (day <= 28 || day <= daysOf(year, month));
}

/** Year, month from 1, day. */
export function isoDateParts(day: IsoDate): [year: number, month: number, day: number] {
  return [Number(day.slice(0, 4)), Number(day.slice(5, 7)), Number(day.slice(8, 10))];
}

/** The numbers of a text of the form YYYY-MM-DD; null for any other. Whether there is such a day is not checked. */
export function parseIsoDay(
  text: string,
): { readonly year: number; readonly month: number; readonly day: number } | null {
  if (!isoDatePattern.test(text)) return null;
  const [year, month, day] = isoDateParts(text);
  return { year, month, day };
}

export function formatIsoDate(year: number, month: number, day: number): IsoDate {
  return `${digits(year, 4)}-${digits(month, 2)}-${digits(day, 2)}`;
}

export function addDays(day: IsoDate, count: number): IsoDate {
  return dayAt(dayNumber(day) + count);
}

/** How many days `b` is after `a`; negative when it is earlier. */
export function daysBetween(a: IsoDate, b: IsoDate): number {
  return dayNumber(b) - dayNumber(a);
}

/** 0 for Monday to 6 for Sunday. */
export function weekdayIndex(day: IsoDate): number {
  // Day 0 was a Thursday.
  return (((dayNumber(day) + 3) % 7) + 7) % 7;
}

/** How many days of its week lie before a day. */
export function weekdayOffset(day: IsoDate, start: WeekStart = 'monday'): number {
  return start === 'sunday' ? (weekdayIndex(day) + 1) % 7 : weekdayIndex(day);
}

/** The blank cells before a month's first day, where weeks begin on Monday. */
export function monthLeadDays(year: number, month: number): number {
  return weekdayIndex(formatIsoDate(year, month, 1));
}

export function startOfWeek(day: IsoDate, start: WeekStart = 'monday'): IsoDate {
  return addDays(day, -weekdayOffset(day, start));
}

export function firstOfMonth(day: IsoDate): IsoDate {
  const [year, month] = isoDateParts(day);
  return formatIsoDate(year, month, 1);
}

export function daysInMonth(day: IsoDate): number {
  const [year, month] = isoDateParts(day);
  return daysOf(year, month);
}

/** This day of a month some months later or earlier; the last day of a month that is too short for it. */
export function addMonths(day: IsoDate, count: number): IsoDate {
  const [year, month, dayOfMonth] = isoDateParts(day);
  const months = year * 12 + month - 1 + count;
  const target = { year: Math.floor(months / 12), month: (((months % 12) + 12) % 12) + 1 };
  return formatIsoDate(target.year, target.month, Math.min(dayOfMonth, daysOf(target.year, target.month)));
}

/** The six weeks that a month's grid shows. */
export function monthGridRange(day: IsoDate, start: WeekStart = 'monday'): DateRange {
  const from = startOfWeek(firstOfMonth(day), start);
  return { from, to: addDays(from, 41) };
}

/** Every day of the range; none when it ends before it begins. */
export function daysInRange({ from, to }: DateRange): IsoDate[] {
  const first = dayNumber(from);
  return Array.from({ length: Math.max(0, dayNumber(to) - first + 1) }, (_, index) => dayAt(first + index));
}

export function rangeContainsDay({ from, to }: DateRange, day: IsoDate): boolean {
  return from <= day && day <= to;
}

/** The day that the device's own calendar shows. */
export function todayIso(now: Date = new Date()): IsoDate {
  return formatIsoDate(now.getFullYear(), now.getMonth() + 1, now.getDate());
}

/** Days since 1970-01-01. A day that a month doesn't have counts on into the next one. */
function dayNumber(day: IsoDate): number {
  const [year, month, dayOfMonth] = isoDateParts(day);
  return new Date(0).setUTCFullYear(year, month - 1, dayOfMonth) / dayMs;
}

function dayAt(number: number): IsoDate {
  const date = new Date(number * dayMs);
  return formatIsoDate(date.getUTCFullYear(), date.getUTCMonth() + 1, date.getUTCDate());
}

function daysOf(year: number, month: number): number {
  return new Date(new Date(0).setUTCFullYear(year, month, 0)).getUTCDate();
}

/** When the device's clock shows HH:MM on a day, in milliseconds since the epoch. */
export function localDateTime(day: IsoDate, time: string): number {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number);
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return new Date(year, month - 1, date, hours, minutes).getTime();
}
