import { openJsonObjectFile, userPreferencesPath } from '../../bridge/userFiles';
import { currentUserId } from '../../bridge/vaultSettings';
import { reportVaultError } from '../../bridge/vaultTree';
import { EventHub } from '../../shared/eventHub';
import { isOneOf } from '../../shared/recordRules';
import { StateFile } from '../StateFile';
import { normalisePreferences, propertiesRevisionOf } from './normalisePreferences';
import { defaultPreferences, type Preferences, vaultPreferenceKeys } from './preferenceTable';

/** Settings as they stand in a file: whatever was last written there, by any version or program. */
type Stored = Readonly<Record<string, unknown>>;

/** Settings by the file that they belong to. */
interface StoredPreferences {
  readonly vault: Stored;
  readonly user: Stored;
}

const vaultPreferencesPath = '.orvu/preferences.json';
const preferenceSaveDelayMs = 150;

const common = {
  defaults: {},
  saveDelayMs: preferenceSaveDelayMs,
  endsWithNewline: true,
  onStored: deliverPreferences,
  isTold: true,
};

const vaultFile = new StateFile<Stored>({ ...common, path: () => vaultPreferencesPath, read: (stored) => stored });

/** Until somebody sets something for themselves, the personal settings in the vault file count. */
const userFile = new StateFile<Stored>({
  ...common,
  path: () => userPreferencesPath(currentUserId()),
  read: revisedUserFile,
  defaults: revisedUserFile({}),
  takeOver: personalSettingsOfVault,
});

const preferenceListeners = new EventHub<Preferences>();
let savedRecord = defaultPreferences;
let wasLoaded = false;
let deviceValues: Partial<Preferences> = {};

/** The record as the files hold it, without what this device sets for itself. */
export function savedPreferences(): Preferences {
  return savedRecord;
}

/** The listener gets the record whenever the files hold something new, and when the device's own values change. */
export function onPreferencesChange(listener: (record: Preferences) => void): () => void {
  return preferenceListeners.on(listener);
}

/** The record as this device sees it. Reads the files at first use. */
export function loadPreferences(): Preferences {
  if (!wasLoaded) reportIllegibleFiles();
  wasLoaded = true;
  const stored = mergePreferenceFiles(vaultFile.record, userFile.record);
  // The phone has no sidebar that could show properties.
  savedRecord = { ...normalisePreferences(stored), propertiesPlacement: 'page' };
  return { ...savedRecord, ...deviceValues };
}

/** Follows a change of the files by another device or program. What was changed here stays. */
export function reloadPreferences(): void {
  for (const file of [vaultFile, userFile]) file.reload();
  reportIllegibleFiles();
}

/** Lays values over the stored ones that count on this device only and are written nowhere. */
export function setDeviceValues(values: Partial<Preferences>): void {
  deviceValues = values;
  if (wasLoaded) deliverPreferences();
}

/** Changes settings, each in its file, a moment after the last change. */
export function savePreferencePatch(patch: Partial<Preferences>): void {
  const { vault, user } = splitPreferences(patch);
  if (Object.keys(vault).length > 0) vaultFile.patch(vault);
  if (Object.keys(user).length > 0) userFile.patch(user);
}

/** Writes now what was changed. What can't be written is tried again later. */
export function flushPreferencePatch(): void {
  for (const file of [vaultFile, userFile]) file.flush();
}

function splitPreferences(stored: Stored): StoredPreferences {
  const entries = Object.entries(stored);
  return {
    vault: Object.fromEntries(entries.filter(([key]) => isVaultKey(key))),
    user: Object.fromEntries(entries.filter(([key]) => !isVaultKey(key))),
  };
}

/** One record of both; a setting in the wrong file doesn't count. */
function mergePreferenceFiles(vault: Stored, user: Stored): Stored {
  return { ...splitPreferences(user).user, ...splitPreferences(vault).vault };
}

function deliverPreferences(): void {
  preferenceListeners.deliver(loadPreferences());
}

/** What an older version left in the user file keeps its meaning under the present revision. */
function revisedUserFile(stored: Stored): Stored {
  if (propertiesRevisionOf(stored) >= 2) return stored;
  const { propertiesPlacement } = normalisePreferences(stored);
  return { ...stored, ...('propertiesPlacement' in stored && { propertiesPlacement }), propertiesRevision: 2 };
}

function personalSettingsOfVault(): Stored {
  const file = openJsonObjectFile(vaultPreferencesPath);
  if (file.kind === 'unreadable') throw file.error;
  return revisedUserFile(splitPreferences(file.kind === 'object' ? file.object : {}).user);
}

/** Somebody whose settings are suddenly others should know why. */
function reportIllegibleFiles(): void {
  const paths = [vaultFile, userFile].filter((file) => file.record && !file.isLegible).map(({ path }) => path);
  if (paths.length > 0) reportVaultError(`The settings in ${paths.join(' and ')} can't be read, so they don't count`);
}

function isVaultKey(key: string): boolean {
  return isOneOf<string>(vaultPreferenceKeys, key);
}
