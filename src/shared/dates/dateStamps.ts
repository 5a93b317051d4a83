/** A number with zeros in front. */
export const digits = (number: number, count = 2) => String(number).padStart(count, '0');

/** Year, month and day in local time, filled with zeros. */
export function dayFields(date: Date): string[] {
  return [digits(date.getFullYear(), 4), digits(date.getMonth() + 1), digits(date.getDate())];
}

/** Hour, minute and second, likewise. */
export function timeFields(date: Date): string[] {
  return [digits(date.getHours()), digits(date.getMinutes()), digits(date.getSeconds())];
}

/** What the clock on the wall is ahead of UTC at a time: "+02:00". */
export function clockOffset(date: Date): string {
  const west = date.getTimezoneOffset();
  const minutes = Math.abs(west);
  return `${west > 0 ? '-' : '+'}${digits(Math.floor(minutes / 60))}:${digits(minutes % 60)}`;
}

/** A moment in local time with its offset from UTC: "2026-03-14T09:30:05.000+01:00". */
export function localIsoTimestamp(date = new Date()): string {
  const time = `${timeFields(date).join(':')}.${digits(date.getMilliseconds(), 3)}`;
  return `${dayFields(date).join('-')}T${time}${clockOffset(date)}`;
}

/** A moment in local time for the name of a file: "20260314093005". */
export function dateStamp(date = new Date()): string {
  return [...dayFields(date), ...timeFields(date)].join('');
}
