import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { errorText } from '../bridge/hostErrors';
import { subscribeCalendarSyncReports } from '../bridge/pushHubs';
import type { CalendarSyncReport, CalendarSyncStatus } from '../bridge/records/calendar';
import { calendarSyncNow, calendarSyncStatus } from '../bridge/services/calendar';
import { firstCallOnly } from '../shared/firstCallOnly';
import { stableList } from '../shared/sameItems';
import { toastError } from '../shared/toast/toast';

const status = signal<CalendarSyncStatus | null | undefined>(undefined);
const syncNowRunning = signal(false);
const generation = signal(0);

/** How the last sync of the phone's calendars went: undefined before the first answer, null when the host gave none. */
export const syncStatus: ReadonlySignal<CalendarSyncStatus | null | undefined> = status;
export const calendarSyncing = computed(() => syncNowRunning.value || status.value?.running === true);
/** Goes up when the events of the phone's calendars may have changed. */
export const systemEventGeneration: ReadonlySignal<number> = generation;

export const systemCalendarsAvailable = computed(() => {
  const { supported = false, enabled = false, access } = status.value ?? {};
  return supported && enabled && access === 'fullAccess';
});

/** The phone's calendars that are shown. */
export const enabledSystemCalendars = stableList(() =>
  systemCalendarsAvailable.value ? (status.value?.calendars.filter(({ enabled }) => enabled) ?? []) : [],
);

/** Colours by title. Of two calendars with one title the first counts. */
export const systemCalendarColours: ReadonlySignal<ReadonlyMap<string, string>> = computed(() => {
  const coloured = enabledSystemCalendars.value.filter(({ color }) => color);
  return new Map(coloured.reverse().map(({ title, color }) => [title, color]));
});

/** Has every window of system events fetched again; each shows its last ones meanwhile. */
function invalidateSystemEvents(): void {
  generation.value++;
}

let loading: Promise<void> | null = null;

/** Joins a load that is under way. Never fails: without an answer, what was known stays. */
export function loadSyncStatus(): Promise<void> {
  loading ??= calendarSyncStatus()
    .catch(() => status.peek() ?? null)
    .then((answer) => {
      loading = null;
      status.value = answer;
    });
  return loading;
}

function takeReport(lastReport: CalendarSyncReport): void {
  const held = status.peek();
  if (held) status.value = { ...held, lastReport, running: false };
  invalidateSystemEvents();
  void loadSyncStatus();
}

/** Loads the status and keeps it current. Called by whoever needs it; only the first call counts. */
export const startSyncStatus = firstCallOnly(() => {
  void loadSyncStatus();
  subscribeCalendarSyncReports(takeReport);
  addEventListener('focus', loadSyncStatus);
});

/** Does nothing while an earlier call runs. A failure is toasted. */
export async function syncCalendarsNow(): Promise<void> {
  if (syncNowRunning.peek()) return;
  syncNowRunning.value = true;
  await calendarSyncNow().catch((error: unknown) => toastError(`Calendar sync failed: ${errorText(error)}`));
  syncNowRunning.value = false;
  invalidateSystemEvents();
  await loadSyncStatus();
}
