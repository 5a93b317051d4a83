import { computed, type ReadonlySignal } from '@preact/signals';
import { errorText } from '../bridge/hostErrors';
import type { VaultConfig } from '../bridge/records/vault';
import { noteWritten, vaultRevision } from '../bridge/vaultChanges';
import { vaultStore } from '../bridge/vaultStore';
import { refreshTree, vaultFiles } from '../bridge/vaultTree';
import { dailyPaths, hasUnknownTokens } from '../shared/dates/dailyPaths';
import { longDateLabel } from '../shared/dates/dayLabels';
import { addDays, type IsoDate, todayIso } from '../shared/dates/days';
import { confirm } from '../shared/dialog/dialogState';
import { isAtOrUnder } from '../shared/pathParts';
import { toastError } from '../shared/toast/toast';
import { withFallback } from '../shared/withFallback';
import { type LinkClickIntent, openNote } from './navigate';
import { expectNote } from './noteArrival';
import { preferences } from './settings/preferences';

type DailyEntry = readonly [day: IsoDate, path: string];

const settingKeys = ['dailyFolder', 'dailyFormat', 'dailyTemplate', 'eventsFolder'] as const;

let heldSettings: VaultConfig = { dailyFolder: '', dailyFormat: '', dailyTemplate: '', eventsFolder: '' };

/** Where daily notes and events lie. The same record while it says the same, and while the host refuses. */
const dailySettings: ReadonlySignal<VaultConfig> = computed(() => {
  vaultRevision.value;
  const fresh = withFallback(() => vaultStore().vaultConfig(), heldSettings);
  if (settingKeys.some((key) => fresh[key] !== heldSettings[key])) heldSettings = fresh;
  return heldSettings;
});

/**
 * Finds a path's day. That follows from the settings alone: no call for each note of ten years, unless the format has parts
 * that only the host may know, and then one until the settings change.
 */
const dayFinder = computed((): ((path: string) => IsoDate | null) => {
  const settings = dailySettings.value;
  if (settings.dailyFormat !== '' && !hasUnknownTokens(settings.dailyFormat)) return dailyPaths(settings).dayOf;
  const known = new Map<string, IsoDate | null>();
  return (path) => {
    if (!known.has(path)) withFallback<unknown>(() => known.set(path, vaultStore().dailyDate(path)), null);
    return known.get(path) ?? null;
  };
});

/** The day that a path is the daily note of. */
export function dailyDateOf(path: string): IsoDate | null {
  return dayFinder.value(path);
}

/** The path of every daily note by its day, the earliest first. */
export const dailyNotes: ReadonlySignal<ReadonlyMap<IsoDate, string>> = computed(() => {
  const folder = dailySettings.value.dailyFolder.replace(/\/+$/, '');
  const entries = vaultFiles.value.flatMap(({ kind, path }): DailyEntry[] => {
    const day = kind === 'md' && (folder === '' || isAtOrUnder(path, folder)) ? dailyDateOf(path) : null;
    return day === null ? [] : [[day, path]];
  });
  return new Map(entries.sort(([a], [b]) => (a < b ? -1 : 1)));
});

/** The nearest daily note before a day (direction below 0) or after it (above 0); never that of the day itself. */
export function adjacentDailyNote(day: IsoDate, direction: number): DailyEntry | null {
  const entries = [...dailyNotes.value];
  if (direction < 0) return entries.findLast(([other]) => other < day) ?? null;
  return direction > 0 ? (entries.find(([other]) => other > day) ?? null) : null;
}

/** Opens the note of a day. A missing one is made first, after a question where the user wants one. */
export async function openDailyNote(day: IsoDate, options?: LinkClickIntent): Promise<void> {
  try {
    let note = vaultStore().dailyNote(day, false);
    if (!note.exists) {
      if (preferences.peek().dailyConfirmCreate && !(await confirmCreation(day))) return;
      note = vaultStore().dailyNote(day, true);
    }
    if (note.created) {
      refreshTree();
      noteWritten();
      expectNote({ path: note.path, writeAt: 'start' });
    }
    openNote(note.path, options);
  } catch (error) {
    toastError(`Could not open the daily note: ${errorText(error)}`);
  }
}

function confirmCreation(day: IsoDate): Promise<boolean> {
  const body = `Create daily note for ${longDateLabel(day, true)}?`;
  return confirm({ title: 'Create daily note', body, confirmLabel: 'Create' });
}

/** Opens the note of the day that lies so many days from today. */
export function openDailyNoteRelative(days: number, options?: LinkClickIntent): Promise<void> {
  return openDailyNote(addDays(todayIso(), days), options);
}
