import type { DeviceOverrides } from '../../bridge/records/page';
import { isPlainObject } from '../../shared/recordRules';
import { normalisePreference } from './normalisePreferences';
import { setDeviceValues } from './preferenceFiles';
import type { Preferences } from './preferenceTable';

const deviceKeys = [
  'treeSort',
  'hideAssets',
  'folderNoteRow',
  'treeExtBadges',
  'taskListColours',
  'taskNavStyle',
] as const satisfies readonly (keyof Preferences & keyof DeviceOverrides)[];

let showDoneTasks: boolean | null = null;

/** Whether this device shows done tasks; null when it leaves that to the user's state. */
export function deviceShowDoneTasks(): boolean | null {
  return showDoneTasks;
}

/** Takes the place of all earlier overrides. What isn't valid is left out. */
export function applyDeviceOverrides(value: unknown): void {
  const overrides = isPlainObject(value) ? value : {};
  showDoneTasks = typeof overrides.showDoneTasks === 'boolean' ? overrides.showDoneTasks : null;
  const valid = deviceKeys.filter((key) => normalisePreference(key, overrides[key]) === overrides[key]);
  setDeviceValues(Object.fromEntries(valid.map((key) => [key, overrides[key]])));
}
