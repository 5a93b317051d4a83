import { allDayLanes } from '../../shared/dates/allDayLanes';
import { type DateRange, daysBetween } from '../../shared/dates/days';
import { type CalendarItem, lastDayOf, openEndMinutes, timedSpan } from '../calendarItem';
import { type Column, overlapColumns } from '../overlapColumns';

export const hourPx = 48;
/** A shorter event is drawn as if it lasted this long, so that no block is lower than 20 px. */
export const leastDrawnMinutes = 25;

/** Columns from 0, both included. */
export interface DaySpan {
  readonly start: number;
  readonly end: number;
}

/** A timed item in its day's column. */
export interface Block extends Readonly<Column> {
  readonly item: CalendarItem;
  readonly startMin: number;
  /** After the start, whatever the item says. */
  readonly endMin: number;
  readonly drawnEndMin: number;
}

export function minutesToPx(minutes: number): number {
  return (minutes / 60) * hourPx;
}

/** The columns that some days take in a run of days; null when they lie outside it. */
export function spanIn({ from, to }: DateRange, first: string, last: string): DaySpan | null {
  if (first > to || last < from) return null;
  return { start: Math.max(0, daysBetween(from, first)), end: daysBetween(from, last < to ? last : to) };
}

/** Bars over a run of days, each in the first lane with room. Of two that begin together the longer lies above. */
export function spanLanes(items: readonly CalendarItem[], run: DateRange) {
  const spans = items
    .flatMap((item) => {
      const span = spanIn(run, item.startDay, lastDayOf(item));
      return span ? [{ item, ...span }] : [];
    })
    .sort((a, b) => a.start - b.start || b.end - a.end);
  const lanes = allDayLanes(spans);
  return {
    bars: spans.map((span, index) => ({ ...span, lane: lanes[index] ?? 0 })),
    laneCount: lanes.reduce((count, lane) => Math.max(count, lane + 1), 0),
  };
}

/** The blocks of one day. An item whose time can't be read has none. */
export function dayBlocks(items: readonly CalendarItem[]): Block[] {
  const timed = items.flatMap((item) => {
    const span = timedSpan(item);
    if (!span) return [];
    const endMin = Math.max(span.start + 1, span.end ?? span.start + openEndMinutes);
    return [{ item, startMin: span.start, endMin, drawnEndMin: Math.max(endMin, span.start + leastDrawnMinutes) }];
  });
  const columns = overlapColumns(timed.map(({ startMin, drawnEndMin }) => ({ startMin, endMin: drawnEndMin })));
  return timed.map((block, index) => ({ ...block, col: 0, cols: 1, ...columns[index] }));
}
