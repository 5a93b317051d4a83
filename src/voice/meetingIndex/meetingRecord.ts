import { frontmatterItems, frontmatterNumber, frontmatterScalar } from '../../bridge/frontmatterValues';
import { noteNameOf } from '../../bridge/noteNames';
import type { FrontmatterValue, NoteMeta } from '../../bridge/records/vault';
import { dirName } from '../../shared/pathParts';
import { meetingLinkValue } from '../../shared/text/linkText';

export type MeetingType = 'meeting' | 'voice-note';

/** What the lists know of a meeting or a voice note. */
export interface MeetingRecord {
  readonly path: string;
  readonly title: string;
  readonly type: MeetingType;
  /** Milliseconds since the epoch, like `mtimeMs`. */
  readonly start: number | null;
  readonly durationSecs: number | null;
  readonly attendees: readonly string[];
  readonly source: string | null;
  /** "recording", "transcribing", "summarizing", "pending-summary", "failed" or "ready". */
  readonly status: string | null;
  readonly folder: string;
  /** How many tasks of the note are open. */
  readonly actionItems: number;
  readonly moments: number;
  /** Free text of the note, like `timing` and `event`: it may name any file, or none. */
  readonly audio: string | null;
  readonly timing: string | null;
  readonly event: string | null;
  readonly template: string | null;
  readonly mtimeMs: number;
}

/** A marked place in a recording; `t` and `d` are its start and length in seconds. */
export interface Moment {
  readonly t: number;
  readonly d: number;
  readonly title: string;
}

/** The moments of the property `moments`, in time order. One without a time is left out. */
export function readMoments(value: FrontmatterValue | undefined): Moment[] {
  const moments = frontmatterItems(value).flatMap((item) => {
    const fields = new Map(item.t === 'object' ? item.v : []);
    const t = frontmatterNumber(fields.get('t'));
    if (t === null) return [];
    return { t, d: frontmatterNumber(fields.get('d')) ?? 0, title: frontmatterScalar(fields.get('title')) ?? '' };
  });
  return moments.sort((a, b) => a.t - b.t);
}

const startPattern = /^(\d{4}-\d{2}-\d{2})(?:[T ](\d{2}:\d{2}(?::\d{2}(?:\.\d+)?)?) ?(Z|[+-]\d{2}:?\d{2})?)?/;

/**
 * Without an offset the time is that of the device's clock, and a bare day begins at midnight. `Date.parse` alone makes a
 * day of almost any text with a number in it.
 */
function readStart(text: string): number | null {
  const [, day, clock = '00:00', offset = ''] = startPattern.exec(text) ?? [];
  const time = day ? Date.parse(`${day}T${clock}${offset}`) : Number.NaN;
  return Number.isNaN(time) ? null : time;
}

function readAttendees(value: FrontmatterValue | undefined): string[] {
  return frontmatterItems(value).flatMap((item) => {
    const text = frontmatterScalar(item);
    return text?.trim() ? (meetingLinkValue(text) ?? text) : [];
  });
}

/** A property of the wrong kind counts as missing. */
export function normaliseMeeting(meta: NoteMeta, type: MeetingType): MeetingRecord {
  const { path, frontmatter } = meta;
  const text = (key: string) => frontmatterScalar(frontmatter[key]);
  return {
    path,
    title: text('title') || meta.title || noteNameOf(path),
    type,
    start: readStart(text('start')?.trim() ?? ''),
    durationSecs: frontmatterNumber(frontmatter.duration),
    attendees: readAttendees(frontmatter.attendees),
    source: text('source'),
    status: text('voice_status'),
    folder: dirName(path),
    actionItems: meta.tasks.total - meta.tasks.done,
    moments: readMoments(frontmatter.moments).length,
    audio: meetingLinkValue(text('audio')),
    timing: meetingLinkValue(text('timing')),
    event: meetingLinkValue(text('event')),
    template: text('template'),
    mtimeMs: meta.mtime_ms,
  };
}

/** When a meeting was, as far as is known. */
export function meetingTime({ start, mtimeMs }: MeetingRecord): number {
  return start ?? mtimeMs;
}

/** Sorts meetings, the newest first. */
export function compareMeetings(a: MeetingRecord, b: MeetingRecord): number {
  return meetingTime(b) - meetingTime(a) || a.path.localeCompare(b.path);
}

const summaryOverdueMs = 600_000;

/** Whether a meeting has failed, or its summary is overdue. */
export function needsAttention(record: MeetingRecord, now: number): boolean {
  const { status } = record;
  return status === 'failed' || (status === 'pending-summary' && now - meetingTime(record) > summaryOverdueMs);
}
