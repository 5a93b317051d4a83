import { signal } from '@preact/signals';
import type { SystemEvent } from '../bridge/records/calendar';
import { systemEvents } from '../bridge/services/calendar';
import { BoundedCache } from '../shared/boundedCache';
import { type DateRange, type IsoDate, isRealDay } from '../shared/dates/days';
import { type CalendarItem, compareCalendarItems } from './calendarItem';
import {
  enabledSystemCalendars,
  startSyncStatus,
  syncStatus,
  systemCalendarsAvailable,
  systemEventGeneration,
} from './calendarSync';

interface EventWindow {
  items: readonly CalendarItem[];
  pending: boolean;
  isAnswered: boolean;
  readonly generation: number;
}

/** The one empty list, since lists are compared by identity. */
export const noItems: readonly CalendarItem[] = [];
/** How many windows of days a cache of items keeps. */
export const cachedWindows = 24;

const windows = new BoundedCache<string, EventWindow>(cachedWindows);
const revision = signal(0);

export function systemEventTitle({ title }: SystemEvent): string {
  return title.trim() ? title : '(No title)';
}

/** What the property `event_uid` of its note says. */
export function occurrenceUid({ id, uid, occurrence }: SystemEvent): string {
  return (uid || id) + (occurrence ? `@${occurrence}` : '');
}

/** An event of the phone's calendars as an item. One that ends before its first day stands on that day. */
function systemEventItem(event: SystemEvent, color?: string): CalendarItem {
  const { id, uid, occurrence, start, end, calendar, location } = event;
  const startDay = start.slice(0, 10);
  const endDay = end.slice(0, 10);
  const isTimed = !event.allDay && start.length > 10;
  return {
    path: '',
    title: systemEventTitle(event),
    kind: 'event',
    startDay,
    endDay: endDay > startDay && isRealDay(endDay) ? endDay : startDay,
    allDay: !isTimed,
    ...(isTimed && { startAt: start.slice(11, 16) }),
    ...(isTimed && end.length > 10 && { endAt: end.slice(11, 16) }),
    ...(calendar && { calendar }),
    ...(location && { location }),
    ...(color && { color }),
    readonly: true,
    linked: false,
    systemId: id,
    uid,
    occurrence,
    live: event,
  };
}

async function fetchSystemEventItems(from: IsoDate, to: IsoDate): Promise<readonly CalendarItem[]> {
  const events = await systemEvents(from, to);
  const colours = new Map(enabledSystemCalendars.peek().map(({ id, color }) => [id, color]));
  return events.map((event) => systemEventItem(event, colours.get(event.calendarId)));
}

async function fill(window: EventWindow, key: string, from: IsoDate, to: IsoDate): Promise<void> {
  const items = await fetchSystemEventItems(from, to).catch(() => window.items);
  if (windows.get(key) !== window) return;
  window.items = items.length > 0 ? items : noItems;
  window.pending = false;
  window.isAnswered = true;
  revision.value++;
}

/** The events that are known of the days now. Whoever asks while drawing is drawn again when the host has answered. */
export function systemEventWindow(from: IsoDate, to: IsoDate): readonly CalendarItem[] {
  startSyncStatus();
  revision.value;
  const generation = systemEventGeneration.value;
  if (!systemCalendarsAvailable.value) return noItems;
  const key = `${from} ${to}`;
  const known = windows.get(key);
  if (known && (known.pending || known.generation === generation)) return known.items;
  const window = { items: known?.items ?? noItems, generation, pending: true, isAnswered: known?.isAnswered ?? false };
  windows.delete(key);
  windows.set(key, window);
  void fill(window, key, from, to);
  return window.items;
}

/** Whether the phone has yet to tell for the first time what it knows of these days. */
export function awaitsSystemEvents({ from, to }: DateRange): boolean {
  revision.value;
  if (syncStatus.value === undefined) return true;
  return systemCalendarsAvailable.value && windows.get(`${from} ${to}`)?.isAnswered !== true;
}

const syncKey = ({ title, startDay, startAt }: CalendarItem) => [title, startDay, startAt].join('|');

/** The vault's items in their calendars' colours, and among them those system events that aren't synced notes already. */
export function mergeSystemEvents(
  items: readonly CalendarItem[],
  systemItems: readonly CalendarItem[],
  colours: ReadonlyMap<string, string>,
): readonly CalendarItem[] {
  if (systemItems.length === 0 && colours.size === 0) return items;
  const coloured = items.map((item) => {
    const color = item.kind === 'event' && item.calendar && !item.color ? colours.get(item.calendar) : undefined;
    return color ? { ...item, color } : item;
  });
  const synced = new Set(items.filter(({ kind, linked }) => kind === 'event' && linked).map(syncKey));
  const uids = new Set(items.map(({ eventUid }) => eventUid));
  const hasNote = (item: CalendarItem) =>
    synced.has(syncKey(item)) || (item.live && uids.has(occurrenceUid(item.live)));
  const others = systemItems.filter((item) => !hasNote(item));
  return others.length === 0 ? coloured : [...coloured, ...others].sort(compareCalendarItems);
}
