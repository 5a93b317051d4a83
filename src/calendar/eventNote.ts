import type { IsoDate } from '../shared/dates/days';
import { slugify } from '../shared/text/slugs';
import { yamlScalar } from '../shared/text/yamlScalar';
import { lastMinute } from './calendarItem';

/** A new event that is being placed. Times are minutes after midnight; both are 0 for an all-day event. */
export interface EventDraft {
  readonly day: IsoDate;
  readonly endDay: IsoDate;
  readonly allDay: boolean;
  readonly startMin: number;
  readonly endMin: number;
}

/** What the note of an event says. */
export interface EventNote {
  readonly title: string;
  readonly uid?: string;
  /** "" for none. */
  readonly calendar: string;
  /** A day, or a day, "T" and HH:MM by the clock on the wall; so is `end`, whose day is included. */
  readonly start: string;
  readonly end: string;
  readonly allDay: boolean;
  readonly location?: string;
  readonly url?: string;
  readonly readonly?: boolean;
  readonly body?: string;
}

const longestTitleSlug = 60;

export function allDayDraft(day: IsoDate): EventDraft {
  return { day, endDay: day, allDay: true, startMin: 0, endMin: 0 };
}

export function timedDraft(day: IsoDate, startMin: number, endMin: number): EventDraft {
  return { day, endDay: day, allDay: false, startMin, endMin };
}

/** An hour, which ends on its day. */
export function hourDraft(day: IsoDate, startMin: number): EventDraft {
  return timedDraft(day, startMin, Math.min(lastMinute, startMin + 60));
}

/** The file's name without its extension: "seed-swap-2026-10-14". */
export function eventNoteStem({ title, start }: EventNote): string {
  const slug = slugify(title).slice(0, longestTitleSlug).replace(/-+$/, '');
  return `${slug || 'event'}-${start.slice(0, 10)}`;
}

function optionalLine(key: string, text = ''): string[] {
  return text.trim() ? [`${key}: ${yamlScalar(text.trim())}`] : [];
}

/** The whole file. The host's sync reads these keys. */
export function eventNoteText(note: EventNote): string {
  const body = note.body?.trimEnd();
  return [
    '---',
    `title: ${yamlScalar(note.title.trim())}`,
    ...optionalLine('event_uid', note.uid),
    ...optionalLine('calendar', note.calendar),
    `start: ${note.start}`,
    `end: ${note.end}`,
    `all_day: ${note.allDay}`,
    ...optionalLine('location', note.location),
    ...optionalLine('url', note.url),
    ...(note.readonly === undefined ? [] : [`readonly: ${note.readonly}`]),
    'tags:',
    '  - event',
    '---',
    ...(body ? ['', body] : []),
    '',
  ].join('\n');
}
