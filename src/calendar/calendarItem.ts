import type { CalendarItem as HostCalendarItem, SystemEvent } from '../bridge/records/calendar';
import { clockToMinutes } from '../shared/dates/clockTexts';
import { longDateLabel } from '../shared/dates/dayLabels';
import { addDays, type DateRange, daysInRange, type IsoDate } from '../shared/dates/days';
import { baseName } from '../shared/pathParts';

/** A dated thing of the vault, or an event of one of the phone's calendars: that has a `systemId` and no path. */
export interface CalendarItem extends HostCalendarItem {
  readonly systemId?: string;
  readonly uid?: string;
  readonly occurrence?: string;
  /** The event as the host gave it. */
  readonly live?: SystemEvent;
}

export const dayMinutes = 1440;
/** 23:59, in minutes after midnight like all times here. */
export const lastMinute = 1439;
/** A new event of an hour begins at 23:00 at the latest. */
export const latestStartMin = 1380;
/** How long an item without an end is drawn and moved. */
export const openEndMinutes = 50;

const sourceOfKind = { event: 'events', task: 'tasks', daily: 'daily', note: 'notes', mention: 'mentions' } as const;

export function itemLabel({ title, path }: CalendarItem): string {
  return title ?? baseName(path).replace(/\.md$/i, '');
}

/** Tells an item from the others on the screen. */
export function itemKey({ systemId, path, key, startDay, startAt }: CalendarItem): string {
  return [systemId ?? path, key, startDay, startAt].join('|');
}

/** The last day that an item takes up: what ends at midnight has nothing of the next one. */
export function lastDayOf({ startDay, endDay, endAt, allDay }: CalendarItem): IsoDate {
  return !allDay && endAt === '00:00' && endDay > startDay ? addDays(endDay, -1) : endDay;
}

export function isOfOneDay(item: CalendarItem): boolean {
  return lastDayOf(item) === item.startDay;
}

/** Those of the item's days that lie in a window. */
export function itemDaysIn(item: CalendarItem, { from, to }: DateRange): IsoDate[] {
  const [startDay, endDay] = [item.startDay, lastDayOf(item)];
  if (startDay === endDay) return from <= startDay && startDay <= to ? [startDay] : [];
  return daysInRange({ from: startDay > from ? startDay : from, to: endDay < to ? endDay : to });
}

/** The items of each day of a window that has any, in their given order. */
export function itemsByDay(items: readonly CalendarItem[], window: DateRange): Map<IsoDate, CalendarItem[]> {
  const byDay = new Map<IsoDate, CalendarItem[]>();
  for (const item of items) {
    for (const day of itemDaysIn(item, window)) {
      const others = byDay.get(day);
      if (others) others.push(item);
      else byDay.set(day, [item]);
    }
  }
  return byDay;
}

/** The item's times in minutes, 1440 for the midnight at its end; null when it has no start that can be read. */
export function timedSpan(item: CalendarItem): { readonly start: number; readonly end: number | null } | null {
  const start = item.allDay ? null : clockToMinutes(item.startAt);
  return start === null
    ? null
    : { start, end: lastDayOf(item) < item.endDay ? dayMinutes : clockToMinutes(item.endAt) };
}

/** "09:00–10:30", or the start alone; nothing for an item without a time. */
export function itemTimeText({ allDay, startAt, endAt }: CalendarItem): string | undefined {
  if (allDay || !startAt) return undefined;
  return endAt ? `${startAt}–${endAt}` : startAt;
}

/** Whether the calendar knows which dates to write, and may. */
export function isMovable(item: CalendarItem, editable: boolean): boolean {
  if (!editable || item.readonly || item.systemId !== undefined || !item.path) return false;
  return item.kind === 'event' || ((item.kind === 'task' || item.kind === 'note') && Boolean(item.key));
}

/** The source whose toggle shows and hides the item. */
export function itemSourceKey({ systemId, kind }: CalendarItem) {
  return systemId === undefined ? sourceOfKind[kind] : 'system';
}

/** Sorts calendar items by day, all-day items first, then by time, path and title. */
export function compareCalendarItems(a: CalendarItem, b: CalendarItem): number {
  if (a.startDay !== b.startDay) return a.startDay < b.startDay ? -1 : 1;
  return (
    Number(b.allDay) - Number(a.allDay) ||
    (a.startAt ?? '').localeCompare(b.startAt ?? '') ||
    a.path.localeCompare(b.path) ||
    (a.title ?? '').localeCompare(b.title ?? '')
  );
}

/** "Tuesday, 4 March · 09:00–10:00", "Tuesday, 4 March · all day", or both ends of what lasts several days. */
export function whenText(
  firstDay: IsoDate,
  lastDay: IsoDate,
  times: readonly [start: string, end: string] | null,
): string {
  const first = longDateLabel(firstDay);
  if (lastDay <= firstDay) return `${first} · ${times ? times.filter(Boolean).join('–') : 'all day'}`;
  const last = longDateLabel(lastDay);
  return times ? `${first} ${times[0]} – ${last} ${times[1]}`.trimEnd() : `${first} – ${last}`;
}

/** When an item is, for who hears it without seeing where it stands. */
export function itemWhenText(item: CalendarItem): string {
  const { startDay, startAt, endAt, allDay } = item;
  return whenText(startDay, lastDayOf(item), allDay || !startAt ? null : [startAt, endAt ?? '']);
}
