import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { type MeetingOffer, notifyMeetingSoon } from '../../bridge/desktop/desktopOnly';
import { frontmatterText } from '../../bridge/frontmatterValues';
import { noteMetaBatch } from '../../bridge/indexLookups';
import { noteNameOf } from '../../bridge/noteNames';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultItemsSource } from '../../calendar/itemSources';
import { addDays, localDateTime, todayIso } from '../../shared/dates/days';
import { firstCallOnly } from '../../shared/firstCallOnly';
import { isOneOf } from '../../shared/recordRules';
import { whenStill } from '../../shared/whenStill';
import { withFallback } from '../../shared/withFallback';
import { meetingState, voiceDevice } from '../engine/voiceState';

const recordModes = ['ask', 'always', 'never'] as const;

/** What happens when an event begins: recording it is offered, starts by itself, or neither. */
export type RecordMode = (typeof recordModes)[number];

export interface UpcomingEvent {
  /** The event's note. */
  readonly path: string;
  readonly title: string;
  readonly start: number;
  readonly end: number | null;
  readonly location: string | null;
  readonly mode: RecordMode;
  /** The note sets the mode, not the device. */
  readonly own: boolean;
}

const autoRecordWindowMs = 60_000;
const tickMs = 30_000;

/** In an object, so that setting it again within one millisecond still counts. */
const autoRecordClock = signal({ now: 0 });
const offeredEvents = new Set<string>();

function setClock(): number {
  autoRecordClock.value = { now: Date.now() };
  return autoRecordClock.peek().now;
}

/** The modes that the notes of events set, if any, in the order of the notes. */
function recordModesOf(paths: readonly string[]): readonly (RecordMode | null)[] {
  const notes = paths.length === 0 ? [] : withFallback(() => noteMetaBatch(paths), []);
  return paths.map((_, index) => {
    const mode = frontmatterText(notes[index]?.frontmatter.voice_record);
    return isOneOf(recordModes, mode) ? mode : null;
  });
}

/** Sets how an event is recorded. Fails with the host's text. */
export function setEventAutoRecord(path: string, mode: RecordMode): void {
  vaultStore().propSet(path, 'voice_record', mode);
  setClock();
}

/** The timed events of today and tomorrow that aren't over, by their start. */
export const upcomingRecordable: ReadonlySignal<readonly UpcomingEvent[]> = computed(() => {
  const { now } = autoRecordClock.value;
  const defaultMode = voiceDevice.value?.calendarRecord ?? 'ask';
  const today = todayIso(new Date(now));
  const events = vaultItemsSource(today, addDays(today, 1)).flatMap((item) => {
    const { path, startAt, endAt } = item;
    if (item.kind !== 'event' || item.allDay || !startAt) return [];
    const start = localDateTime(item.startDay, startAt);
    const end = endAt ? localDateTime(item.endDay, endAt) : null;
    // An event without an end stays while it can still be offered.
    if ((end ?? start + autoRecordWindowMs) < now) return [];
    return { path, title: item.title || noteNameOf(path), start, end, location: item.location ?? null };
  });
  const modes = recordModesOf(events.map(({ path }) => path));
  return events
    .map((event, index) => ({ ...event, mode: modes[index] ?? defaultMode, own: modes[index] !== null }))
    .sort((a, b) => a.start - b.start);
});

/** The phone does nothing with it. */
function offerMeetingRecording(offer: MeetingOffer): void {
  notifyMeetingSoon(offer);
}

function isDue({ mode, start }: UpcomingEvent, now: number): boolean {
  const lead = start - now;
  if (mode === 'never' || lead <= -autoRecordWindowMs) return false;
  return mode === 'ask' ? lead <= autoRecordWindowMs : lead <= 0 && meetingState.peek().state === 'idle';
}

/** Offers each event once when its start is near. */
export function checkAutoRecord(offer = offerMeetingRecording): void {
  const now = setClock();
  if (voiceDevice.peek()?.setupDone !== true) return;
  for (const event of upcomingRecordable.peek()) {
    const key = `${event.path}|${event.start}`;
    if (offeredEvents.has(key) || !isDue(event, now)) continue;
    offeredEvents.add(key);
    offer({ title: event.title, event: event.path, auto: event.mode === 'always' });
  }
}

/** Watches for events that are to be recorded. Only the first call counts. */
export const startAutoRecordTick = firstCallOnly(() => {
  setClock();
  setInterval(() => whenStill('events to record', () => checkAutoRecord()), tickMs);
  // Timers stand still while the phone sleeps.
  document.addEventListener('visibilitychange', () => checkAutoRecord());
});
