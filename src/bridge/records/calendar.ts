/** What page and host tell each other about days and events. Types only: both sides import them. */

/** YYYY-MM-DD, in local time. Days compare as text. */
export type Day = string;

/** HH:MM, in local time. */
type Clock = string;

export interface CalendarItem {
  readonly path: string;
  /** Absent: the file's name is shown. */
  readonly title?: string;
  readonly kind: 'event' | 'task' | 'daily' | 'note' | 'mention';
  readonly startDay: Day;
  readonly startAt?: Clock;
  /** Included. */
  readonly endDay: Day;
  readonly endAt?: Clock;
  readonly allDay: boolean;
  /** The property whose date placed a task or note here. Without it the item can't be moved. */
  readonly key?: string;
  readonly noteType?: string;
  readonly calendar?: string;
  readonly location?: string;
  readonly readonly: boolean;
  /** Kept in step with a calendar of the phone. */
  readonly linked: boolean;
  /** The property `event_uid`. Without it the page tells by title and start which of the phone's events has this note. */
  readonly eventUid?: string;
  readonly color?: string;
}

/** A note on the calendar of the tasks screen. */
export interface DatedNote {
  readonly path: string;
  readonly title: string;
  readonly day: Day;
  readonly at?: Clock;
  readonly key?: string;
  readonly noteType?: string;
  readonly source: 'frontmatter' | 'body';
}

interface DailyNote {
  readonly path: string;
  readonly exists: boolean;
  /** By this very call. */
  readonly created: boolean;
}

export interface CalendarSyncStatus {
  readonly supported: boolean;
  readonly enabled: boolean;
  /** Only "fullAccess" lets events through. */
  readonly access: string;
  readonly calendars: readonly SystemCalendar[];
  readonly settings: { readonly defaultCalendarId: string | null; readonly calendarIds: readonly string[] };
  readonly lastReport: CalendarSyncReport | null;
  readonly running: boolean;
}

/** A calendar of the phone. */
export interface SystemCalendar {
  readonly id: string;
  readonly title: string;
  readonly color: string;
  readonly enabled: boolean;
  readonly writable: boolean;
}

export interface CalendarSyncReport {
  /** Milliseconds since the epoch. */
  readonly at: number;
  readonly pulled: number;
  readonly pushed: number;
  readonly created: number;
  readonly trashed: number;
  readonly detached: number;
  readonly conflicts: readonly string[];
  readonly errors: readonly string[];
}

/** An event of a calendar of the phone. */
export interface SystemEvent {
  readonly id: string;
  readonly uid: string;
  readonly occurrence: string;
  readonly title: string;
  /** A `Day`, or a `Day`, "T" and a `Clock`; so is `end`, whose day is included. */
  readonly start: string;
  readonly end: string;
  readonly allDay: boolean;
  readonly calendar: string;
  readonly calendarId: string;
  readonly location: string;
  readonly url: string;
  readonly notes: string;
  readonly writable: boolean;
}

export interface CalendarCalls {
  calendarItems(from: Day, to: Day, ignoredKeys: readonly string[]): readonly CalendarItem[];
  notesInRange(from: Day, to: Day): readonly DatedNote[];
  dailyNote(day: Day, create: boolean): DailyNote;
  /** The day that a path is the daily note of. */
  dailyDate(path: string): Day | null;
  /** Keeps the time of day. The last argument of this and the next method is always null. */
  setDateProp(path: string, key: string, day: Day, extra: null): void;
  setEventTimes(path: string, start: string, end: string, allDay: boolean, extra: null): void;
}

/** The calendars of the phone. */
export interface CalendarRequests {
  'host.calendarSyncStatus'(): CalendarSyncStatus;
  /** Both days are included. */
  'host.systemEvents'(from: Day, to: Day): readonly SystemEvent[];
  /** A `calendarSyncReport` follows. */
  'host.calendarSyncNow'(): void;
  /** After each write in the events folder. */
  'host.calendarSyncNotesChanged'(): void;
}

export interface CalendarPushes {
  calendarSyncReport(report: CalendarSyncReport): void;
}
