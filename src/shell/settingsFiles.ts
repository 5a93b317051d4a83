import type { WatchEvent } from '../bridge/records/vault';
import { userPreferencesPath, userSpacesPath, userStatePath } from '../bridge/userFiles';
import { onVaultChanges } from '../bridge/vaultChanges';
import { currentUserId } from '../bridge/vaultSettings';
import { reloadExplorerLayout } from '../state/explorer/explorerLayout';
import { explorerLayoutPath } from '../state/explorer/layoutFormat';
import { reloadPreferences } from '../state/settings/preferenceFiles';
import { refreshSharing } from '../state/sharing/refreshSharing';
import { reloadUserState } from '../state/userState';
import { invalidateSchema } from '../state/vault/revisions';

interface SettingsFile {
  readonly paths: (userId: string) => readonly string[];
  readonly reload: () => void;
}

/** What is read again when another device or program changed it, in this order. */
const settingsFiles: readonly SettingsFile[] = [
  {
    paths: (userId) => ['.orvu/preferences.json', userPreferencesPath(userId)],
    reload: reloadPreferences,
  },
  { paths: () => [explorerLayoutPath], reload: reloadExplorerLayout },
  { paths: (userId) => [userStatePath(userId)], reload: reloadUserState },
  { paths: (userId) => [userSpacesPath(userId)], reload: refreshSharing },
  { paths: () => ['.orvu/properties.yaml'], reload: () => invalidateSchema() },
];

function configFileWatcher(events: readonly WatchEvent[]): void {
  const changed = new Set(events.map((event) => event.path).filter((path) => path.startsWith('.orvu/')));
  if (changed.size === 0) return;
  const userId = currentUserId();
  for (const { paths, reload } of settingsFiles) {
    if (paths(userId).some((path) => changed.has(path))) reload();
  }
}

/** Follows the settings files under `.orvu/`. */
export function startSettingsFiles(): void {
  onVaultChanges(configFileWatcher);
}
