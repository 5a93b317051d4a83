import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { noteMetaBatch } from '../../bridge/indexLookups';
import type { NoteMeta } from '../../bridge/records/vault';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { withFallback } from '../../shared/withFallback';
import { noteTypeIndex } from '../../state/vault/noteTypes';
import { schemaRevision } from '../../state/vault/revisions';
import {
  compareMeetings,
  type MeetingRecord,
  type MeetingType,
  needsAttention,
  normaliseMeeting,
} from './meetingRecord';

const revision = signal(0);
const clock = signal(0);
const plainLeaves = signal<ReadonlySet<string>>(new Set());

/** Goes up when a meeting's note may have changed. */
export const meetingsRevision: ReadonlySignal<number> = revision;

/** The time, to the minute. */
export const minuteClock: ReadonlySignal<number> = clock;

/** Leaves that show their meeting as a plain note. */
export const openAsNoteLeaves: ReadonlySignal<ReadonlySet<string>> = plainLeaves;

/** Called by whoever has changed a meeting. */
export function bumpMeetingsRevision(): void {
  revision.value++;
}

export function setOpenAsNote(leafId: string, on: boolean): void {
  const others = [...plainLeaves.peek()].filter((id) => id !== leafId);
  plainLeaves.value = new Set(on ? [...others, leafId] : others);
}

const meetingTypes = computed(() => {
  const types = new Map<string, MeetingType>();
  for (const [path, type] of noteTypeIndex.value)
    if (type === 'meeting' || type === 'voice-note') types.set(path, type);
  return types;
});

/** What the index knows of their notes. None when the host refuses. */
export const meetingNotes: ReadonlySignal<readonly NoteMeta[]> = computed(() => {
  revision.value;
  schemaRevision.value;
  const paths = [...meetingTypes.value.keys()];
  return paths.length === 0 ? [] : withFallback(() => noteMetaBatch(paths), []).filter((meta) => meta !== null);
});

/** All meetings and voice notes, the newest first. */
export const meetings: ReadonlySignal<readonly MeetingRecord[]> = computed(() =>
  meetingNotes.value
    .flatMap((meta) => normaliseMeeting(meta, meetingTypes.value.get(meta.path) ?? 'meeting') ?? [])
    .sort(compareMeetings),
);

export const meetingsByPath: ReadonlySignal<ReadonlyMap<string, MeetingRecord>> = computed(
  () => new Map(meetings.value.map((record) => [record.path, record])),
);

const meetingPaths: ReadonlySignal<ReadonlySet<string>> = computed(() => new Set(meetingsByPath.value.keys()));

/** Whether `meetingPaths` has the path. For any other note it answers without reading the meetings. */
export function isMeetingPath(path: string): boolean {
  return meetingTypes.value.has(path) && meetingPaths.value.has(path);
}

export const meetingsNeedingAttention: ReadonlySignal<readonly MeetingRecord[]> = computed(() =>
  meetings.value.filter((record) => needsAttention(record, clock.value)),
);

export const attentionCount: ReadonlySignal<number> = computed(() => meetingsNeedingAttention.value.length);

/** Everybody who attended, with the number of their meetings; the most frequent first. */
export const meetingAttendees = computed((): readonly { readonly name: string; readonly count: number }[] => {
  const counts = new Map<string, number>();
  for (const { attendees } of meetings.value) {
    for (const name of new Set(attendees)) counts.set(name, (counts.get(name) ?? 0) + 1);
  }
  const people = Array.from(counts, ([name, count]) => ({ name, count }));
  return people.sort((a, b) => b.count - a.count || a.name.localeCompare(b.name));
});

/** Follows the clock and the meetings' notes. New ones come in through the index of types. */
export function startMeetings(): void {
  const tick = () => {
    clock.value = Date.now();
  };
  tick();
  setInterval(tick, 60_000);
  onVaultChanges((events) => {
    if (events.some(({ path }) => meetingTypes.peek().has(path))) bumpMeetingsRevision();
  });
}
