import { type ReadonlySignal, signal } from '@preact/signals';
import { ipcRenderer } from '../../bridge/desktop/ipcRenderer';
import { loadPreferences, onPreferencesChange, savePreferencePatch } from './preferenceFiles';
import { defaultPreferences, type Preferences, preferenceKeys } from './preferenceTable';

const shown = signal(defaultPreferences);

/** The settings as they hold now. The defaults until `startPreferences` has run. */
export const preferences: ReadonlySignal<Preferences> = shown;

/** Changes settings at once, and in their files a moment after the last change. */
export function patchPreferences(patch: Partial<Preferences>): void {
  shown.value = { ...shown.peek(), ...patch };
  savePreferencePatch(patch);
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
function samePreferences(a: Preferences, b: Preferences): boolean {
  return preferenceKeys.every((key) => a[key] === b[key] || JSON.stringify(a[key]) === JSON.stringify(b[key]));
}

/** A record that says the same doesn't replace the shown one: half the page would run again for nothing. */
function show(record: Preferences): void {
  if (!samePreferences(shown.peek(), record)) shown.value = record;
}
