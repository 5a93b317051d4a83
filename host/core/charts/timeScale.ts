const written = /^(\d{4})-(0[1-9]|1[0-2])(?:-(0[1-9]|[12]\d|3[01])(?:[T ]([01]\d|2[0-3]):([0-5]\d)(?::[\d.]+)?)?)?$/;
const monthNames = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

const minute = 60_000;
const hour = 60 * minute;
const day = 24 * hour;
const month = 30 * day;
/** The first Monday that the scale counts. */
const monday = 4 * day;

/** A month, a day or a minute as a number that grows evenly. Wall-clock time: no zone is ever converted. */
export function readTime(text: string): number | null {
  const match = written.exec(text.trim());
  if (!match) return null;
  const parts = match.slice(1).filter((part) => part !== undefined);
  const [year = 0, monthNumber = 1, dayNumber = 1, hours = 0, minutes = 0] = parts.map(Number);
  return Date.UTC(year, monthNumber - 1, dayNumber, hours, minutes);
}

/** How exactly a time is told. */
export type TimeDetail = 'year' | 'month' | 'day' | 'minute';

export function detailOf(written: string): TimeDetail {
  return written.length > 10 ? 'minute' : written.length > 7 ? 'day' : 'month';
}

/** Short enough for an axis: "14:00", "3 Mar", "Mar", "2026". The year joins in where there are several. */
export function timeText(time: number, detail: TimeDetail, hasYears: boolean): string {
  const date = new Date(time);
  const year = date.getUTCFullYear();
  if (detail === 'year') return String(year);
  if (detail === 'minute' && time % day !== 0) return date.toISOString().slice(11, 16);
  const monthName = `${monthNames[date.getUTCMonth()]}${hasYears ? ` ’${String(year % 100).padStart(2, '0')}` : ''}`;
  return detail === 'month' ? monthName : `${date.getUTCDate()} ${monthName}`;
}

const evenSteps = [1, 5, 15, 30].map((count) => count * minute);
evenSteps.push(...[1, 3, 6, 12].map((count) => count * hour), day, 2 * day, 7 * day);
const monthSteps = [1, 2, 3, 6, ...[1, 2, 5, 10, 20, 50, 100, 200, 500, 1000, 2000].map((years) => years * 12)];

/** Round times between two others: as many as a phone has room for. */
export function timeTicks(
  from: number,
  to: number,
): { readonly times: readonly number[]; readonly detail: TimeDetail } {
  const most = 5;
  const even = evenSteps.find((step) => to - from <= step * most);
  if (even) {
    const start = even === 7 * day ? monday : 0;
    const first = start + Math.ceil((from - start) / even) * even;
    const times = Array.from({ length: Math.floor((to - first) / even) + 1 }, (_, index) => first + index * even);
    return { times, detail: even < day ? 'minute' : 'day' };
  }
  const step = monthSteps.find((count) => to - from <= count * month * most) ?? 24_000;
  const start = new Date(from);
  const first = Math.floor(((start.getUTCFullYear() - 2000) * 12 + start.getUTCMonth()) / step) * step;
  const times: number[] = [];
  for (let at = first; Date.UTC(2000, at) <= to; at += step) times.push(Date.UTC(2000, at));
  return { times: times.filter((time) => time >= from), detail: step < 12 ? 'month' : 'year' };
}
