import { daysBetween, type IsoDate, isoDateParts, isRealDay, type WeekStart, weekdayIndex } from './days';

export const monthNames = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
] as const;

export const monthShortNames = monthNames.map((name) => name.slice(0, 3));

const weekdayLongNames = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'] as const;

export const weekdayShortNames = weekdayLongNames.map((name) => name.slice(0, 3));

export const weekdayNamesSundayFirst = [...weekdayLongNames.slice(6), ...weekdayLongNames.slice(0, 6)];

/** The short names in the order in which a week is shown. */
export function weekdayNames(start: WeekStart = 'monday'): string[] {
  return start === 'sunday'
    ? [...weekdayShortNames.slice(6), ...weekdayShortNames.slice(0, 6)]
    : [...weekdayShortNames];
}

/** A day as "Monday, 5 January 2026". */
export function longDateLabel(day: IsoDate, withYear = false): string {
  const [year, month, dayOfMonth] = isoDateParts(day);
  const label = `${weekdayLongNames[weekdayIndex(day)]}, ${dayOfMonth} ${monthNames[month - 1]}`;
  return withYear ? `${label} ${year}` : label;
}

/** A day as "Mon 5 Jan". */
export function shortDayLabel(day: IsoDate): string {
  const [, month, dayOfMonth] = isoDateParts(day);
  return `${weekdayShortNames[weekdayIndex(day)]} ${dayOfMonth} ${monthShortNames[month - 1]}`;
}

const nearDays: Readonly<Record<number, string>> = { [-1]: 'Yesterday', 0: 'Today', 1: 'Tomorrow' };

/** "Today", "Tomorrow", "Yesterday", else "7 Mar", with the year when it is another. What is no day stays as it is. */
export function relativeDayLabel(day: IsoDate, today: IsoDate): string {
  if (!isRealDay(day)) return day;
  const [year, month, dayOfMonth] = isoDateParts(day);
  const label = `${dayOfMonth} ${monthShortNames[month - 1]}`;
  return nearDays[daysBetween(today, day)] ?? (year === isoDateParts(today)[0] ? label : `${label} ${year}`);
}

const storedDate = /^(\d{4})-(\d{2})-(\d{2})(?:[T ](\d{2}):(\d{2}))?/;

/** A date as it is stored in notes, in the words of the reader's language. Any other text stays as it is. */
export function shortDateText(text: string, now: number = Date.now()): string {
  const match = storedDate.exec(text.trim());
  if (!match) return text;
  const [year = 0, month = 0, day = 0, hours = 0, minutes = 0] = match.slice(1).map((part) => Number(part ?? 0));
  const date = new Date(year, month - 1, day, hours, minutes);
  if (date.getMonth() !== month - 1 || date.getDate() !== day) return text;
  return date.toLocaleString(undefined, {
    ...dayFormat(date, now),
    ...(match[4] !== undefined && { hour: '2-digit', minute: '2-digit' }),
  });
}

/** Month and day, and the year only when it isn't the current one. */
export function dayFormat(date: Date, now: number): Intl.DateTimeFormatOptions {
  const isThisYear = date.getFullYear() === new Date(now).getFullYear();
  return { month: 'short', day: 'numeric', ...(!isThisYear && { year: 'numeric' }) };
}
