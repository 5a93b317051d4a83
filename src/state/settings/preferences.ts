import { type ReadonlySignal, signal } from '@preact/signals';
import { ipcRenderer } from '../../bridge/desktop/ipcRenderer';
import { reportVaultError } from '../../bridge/vaultTree';
import { loadPreferences, onPreferencesChange, reloadPreferences, savePreferencePatch } from './preferenceFiles';
import { defaultPreferences, type Preferences, preferenceKeys } from './preferenceTable';

const preferenceSaveDelayMs = 150;

const shown = signal(defaultPreferences);

/** The settings as they hold now. The defaults until `startPreferences` has run. */
export const preferences: ReadonlySignal<Preferences> = shown;

/** Changes that are not in the files yet. */
let pendingPatch: Partial<Preferences> = {};
let writeTimer: ReturnType<typeof setTimeout> | undefined;

/** Changes settings at once, and in their files a moment after the last change. */
export function patchPreferences(patch: Partial<Preferences>): void {
  shown.value = { ...shown.peek(), ...patch };
  pendingPatch = { ...pendingPatch, ...patch };
  clearTimeout(writeTimer);
  writeTimer = setTimeout(flushPreferencePatch, preferenceSaveDelayMs);
}

/** Writes what is pending. What can't be written stays pending, and shown, until a later flush. */
export function flushPreferencePatch(): void {
  clearTimeout(writeTimer);
  const patch = pendingPatch;
  if (Object.keys(patch).length === 0) return;
  pendingPatch = {};
  try {
    show(savePreferencePatch(patch));
  } catch (error) {
    pendingPatch = { ...patch, ...pendingPatch };
    reportVaultError(error);
  }
}

/** Follows a change of the files by another device or program. */
export function reloadChangedPreferences(): void {
  flushPreferencePatch();
  show(reloadPreferences());
}

/** Called once by the start-up list, when vault and user are known. */
export function startPreferences(): void {
  onPreferencesChange(show);
  show(loadPreferences());
}

/** Opens a page of the desktop's settings window. The phone has none, so it fails and says so. */
export function openSettings(section: string | null): void {
  void ipcRenderer.invoke('settings-open', section);
}

/** Whether two records say the same. */
export function samePreferences(a: Preferences, b: Preferences): boolean {
  return preferenceKeys.every((key) => a[key] === b[key] || JSON.stringify(a[key]) === JSON.stringify(b[key]));
}

/** A record that says the same doesn't replace the shown one: half the page would run again for nothing. */
function show(saved: Preferences): void {
  const record = { ...saved, ...pendingPatch };
  if (!samePreferences(shown.peek(), record)) shown.value = record;
}
