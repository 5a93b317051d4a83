import { isRealDay, parseIsoDay } from '../../shared/dates/days';

/** The rows of a month, by its days. */
export interface MonthBucket {
  readonly year: number;
  readonly month: number;
  readonly days: Map<number, number[]>;
}

/** The day of a row on the calendar. Null also for one that no month has: its row would be drawn nowhere. */
export function calendarDay(date: string | null | undefined) {
  return date && isRealDay(date) ? parseIsoDay(date) : null;
}

/** The months that these rows lie in, earliest first. */
export function monthBuckets(dates: readonly (string | null)[], rowIndices: readonly number[]): MonthBucket[] {
  const buckets = new Map<number, MonthBucket>();
  for (const index of rowIndices) {
    const parts = calendarDay(dates[index]);
    if (!parts) continue;
    const { year, month, day } = parts;
    const bucket = buckets.get(year * 12 + month) ?? { year, month, days: new Map<number, number[]>() };
    buckets.set(year * 12 + month, bucket);
    const rows = bucket.days.get(day) ?? [];
    bucket.days.set(day, rows);
    rows.push(index);
  }
  return [...buckets.values()].sort((a, b) => a.year - b.year || a.month - b.month);
}
