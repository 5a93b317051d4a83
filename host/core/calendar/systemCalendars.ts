/*
 * Plays the part of a device's calendars with data from a JSON file. Whatever that file holds is
 * first brought into full records, with defaults for missing or mistyped fields, so the calls
 * needn't check again. Status and events are read from those records at each call. A sync only
 * makes an empty report, which is kept for later status calls and pushed to the page.
 */
import type {
  CalendarRequests,
  CalendarSyncReport,
  SystemCalendar,
  SystemEvent,
} from '../../../src/bridge/records/calendar';
import type { Answers, Json, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { isObject, type JsonObject, settingsFile } from '../settingsFile';

const text = (value: Json | undefined) => (typeof value === 'string' ? value : '');
const objects = (value: Json | undefined): JsonObject[] => (Array.isArray(value) ? value.filter(isObject) : []);

/**
 * The defaults differ: a calendar is enabled unless the file says false, and writable only if it
 * says true.
 */
function readCalendar({ id, title, color, enabled, writable }: JsonObject): SystemCalendar {
  return {
    id: text(id),
    title: text(title),
    color: text(color),
    enabled: enabled !== false,
    writable: writable === true,
  };
}

/**
 * An event without an end gets its start as the end, so it lasts for no time but still has a day.
 */
function readEvent(stored: JsonObject): SystemEvent {
  return {
    id: text(stored.id),
    uid: text(stored.uid),
    occurrence: text(stored.occurrence),
    title: text(stored.title),
    start: text(stored.start),
    end: text(stored.end) || text(stored.start),
    allDay: stored.allDay === true,
    calendar: text(stored.calendar),
    calendarId: text(stored.calendarId),
    location: text(stored.location),
    url: text(stored.url),
    notes: text(stored.notes),
    writable: stored.writable === true,
  };
}

/** A stand-in for the calendars of a phone: those of a file in the vault. Without it there are none. Nothing is synced. */
export function systemCalendarMethods({ vault, push }: HostContext): MethodTable {
  // The key `calendars` alone decides about support: an empty list counts as supported, while
  // events without it don't.
  const stored = settingsFile(vault, '.orvu/system-calendars.json', ({ calendars, events }) => ({
    supported: calendars !== undefined,
    calendars: objects(calendars).map(readCalendar),
    events: objects(events).map(readEvent),
  }));
  let lastReport: CalendarSyncReport | null = null;

  return {
    'host.calendarSyncStatus'() {
      const { supported, calendars } = stored();
      // The first writable calendar is taken even if it is turned off.
      const defaultCalendarId = calendars.find(({ writable }) => writable)?.id ?? null;
      const settings = { defaultCalendarId, calendarIds: calendars.map(({ id }) => id) };
      const access = supported ? 'fullAccess' : 'none';
      return { supported, enabled: supported, access, calendars, settings, lastReport, running: false };
    },
    'host.systemEvents'(from, to) {
      const { calendars, events } = stored();
      // Events are hidden by the id of a calendar that is off. One whose id matches no calendar
      // stays visible.
      const off = new Set(calendars.filter(({ enabled }) => !enabled).map(({ id }) => id));
      // The start is cut to its day because "2026-03-07T09:00" sorts after "2026-03-07" and would
      // miss the last day. The second test of `start` keeps an event whose end lies before its
      // start.
      const touchesDays = ({ start, end }: SystemEvent) => start.slice(0, 10) <= to && (end >= from || start >= from);
      return events.filter((event) => touchesDays(event) && !off.has(event.calendarId));
    },
    'host.calendarSyncNow'() {
      if (!stored().supported) return;
      lastReport = {
        at: Date.now(),
        pulled: 0,
        pushed: 0,
        created: 0,
        trashed: 0,
        detached: 0,
        conflicts: [],
        errors: [],
      };
      // The report is stored first, so a status call made in answer to the push already finds it.
      push('calendarSyncReport', lastReport);
    },
    'host.calendarSyncNotesChanged'() {},
  } satisfies Answers<CalendarRequests>;
}
