import { type JsonObjectFile, openJsonObjectFile, userPreferencesPath } from '../../bridge/userFiles';
import { currentUserId, currentVault } from '../../bridge/vaultSettings';
import { reportVaultError } from '../../bridge/vaultTree';
import { EventHub } from '../../shared/eventHub';
import { isOneOf } from '../../shared/recordRules';
import { replaceJsonFile } from '../replaceJsonFile';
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

const preferenceListeners = new EventHub<Preferences>();
let savedRecord = defaultPreferences;
let wasLoaded = false;
let deviceValues: Partial<Preferences> = {};

/** The record as the files hold it, without what this device sets for itself. */
export function savedPreferences(): Preferences {
  return savedRecord;
}

/** The listener gets the record after each save, reload and change of the device's own values. */
export function onPreferencesChange(listener: (record: Preferences) => void): () => void {
  return preferenceListeners.on(listener);
}

/** Reads both files. */
export function loadPreferences(): Preferences {
  const files = openPreferenceFiles();
  reportBrokenFiles(files);
  const { vault, user } = storedIn(files);
  return finishPreferences(mergePreferenceFiles(vault, user));
}

export function reloadPreferences(): Preferences {
  const record = loadPreferences();
  preferenceListeners.deliver(record);
  return record;
}

/** Lays values over the stored ones that count on this device only and are written nowhere. */
export function setDeviceValues(values: Partial<Preferences>): void {
  deviceValues = values;
  if (wasLoaded) reloadPreferences();
}

/** Writes the changed settings, each into its file, and answers the record that now holds. */
export function savePreferencePatch(patch: Partial<Preferences>): Preferences {
  const files = openPreferenceFiles();
  const changed = splitPreferences(patch);
  let { vault, user } = storedIn(files);
  if (!isEmpty(changed.vault)) {
    vault = { ...vault, ...changed.vault };
    replaceJsonFile(vaultPreferencesPath, files.vault, fileText(vault));
  }
  if (!isEmpty(changed.user)) {
    // A first user file takes over what the vault file holds of it, and hides it from then on.
    if (files.user.kind === 'missing' && files.vault.kind === 'unreadable') throw files.vault.error;
    user = mergeUserPreferenceFile(user, changed.user);
    replaceJsonFile(userPreferencesPath(currentUserId()), files.user, fileText(user));
  }
  const record = finishPreferences(mergePreferenceFiles(vault, user));
  preferenceListeners.deliver(record);
  return record;
}

/** What the files hold. Without a user file, the personal settings in the vault file count. */
export function readPreferenceFiles(): StoredPreferences {
  return storedIn(openPreferenceFiles());
}

export function splitPreferences(stored: Stored): StoredPreferences {
  const entries = Object.entries(stored);
  return {
    vault: Object.fromEntries(entries.filter(([key]) => isVaultKey(key))),
    user: Object.fromEntries(entries.filter(([key]) => !isVaultKey(key))),
  };
}

/** One record of both; a setting in the wrong file doesn't count. */
export function mergePreferenceFiles(vault: Stored, user: Stored): Stored {
  return { ...splitPreferences(user).user, ...splitPreferences(vault).vault };
}

/** The user file after a change. What an older version left in it keeps its meaning under the present revision. */
export function mergeUserPreferenceFile(stored: Stored, changed: Stored): Stored {
  const merged = { ...stored, ...changed };
  if (propertiesRevisionOf(stored) >= 2) return merged;
  const keepsPlacement = 'propertiesPlacement' in stored && !('propertiesPlacement' in changed);
  return {
    ...merged,
    ...(keepsPlacement && { propertiesPlacement: normalisePreferences(stored).propertiesPlacement }),
    propertiesRevision: 2,
  };
}

/** The valid record of stored settings, as this device sees it. */
export function finishPreferences(stored: Stored): Preferences {
  // The phone has no sidebar that could show properties.
  savedRecord = { ...normalisePreferences(stored), propertiesPlacement: 'page' };
  wasLoaded = true;
  return { ...savedRecord, ...deviceValues };
}

interface PreferenceFiles {
  readonly vault: JsonObjectFile;
  readonly user: JsonObjectFile;
}

function openPreferenceFiles(): PreferenceFiles {
  if (!currentVault()) return { vault: { kind: 'missing' }, user: { kind: 'missing' } };
  return {
    vault: openJsonObjectFile(vaultPreferencesPath),
    user: openJsonObjectFile(userPreferencesPath(currentUserId())),
  };
}

/** Somebody whose settings are suddenly others should know why. */
function reportBrokenFiles({ vault, user }: PreferenceFiles): void {
  const places = [
    { file: vault, path: vaultPreferencesPath },
    { file: user, path: userPreferencesPath(currentUserId()) },
  ];
  const broken = places.filter(({ file }) => file.kind === 'broken' || file.kind === 'unreadable');
  if (broken.length === 0) return;
  reportVaultError(
    `The settings in ${broken.map(({ path }) => path).join(' and ')} can't be read, so the defaults are used`,
  );
}

function storedIn({ vault, user }: PreferenceFiles): StoredPreferences {
  const vaultObject = objectIn(vault);
  return { vault: vaultObject, user: user.kind === 'missing' ? splitPreferences(vaultObject).user : objectIn(user) };
}

function objectIn(file: JsonObjectFile): Stored {
  return file.kind === 'object' ? file.object : {};
}

function isVaultKey(key: string): boolean {
  return isOneOf<string>(vaultPreferenceKeys, key);
}

function isEmpty(stored: Stored): boolean {
  return Object.keys(stored).length === 0;
}

function fileText(stored: Stored): string {
  return `${JSON.stringify(stored, null, 2)}\n`;
}
