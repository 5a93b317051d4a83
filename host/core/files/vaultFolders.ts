import type { VaultConfig } from '../../../src/bridge/records/vault';
import type { JsonObject } from '../settingsFile';

/** Where the vault keeps what the app makes by itself: `.orvu/vault.json`. Folders: "" is the root. */
export interface VaultFolders extends VaultConfig {
  readonly attachmentsFolder: string;
  readonly templatesFolder: string;
}

export const vaultFoldersFile = '.orvu/vault.json';

export function readVaultFolders(settings: JsonObject): VaultFolders {
  const text = (key: keyof VaultFolders, otherwise: string): string => {
    const value = settings[key];
    return typeof value === 'string' ? value : otherwise;
  };
  return {
    attachmentsFolder: text('attachmentsFolder', 'attachments'),
    templatesFolder: text('templatesFolder', 'templates'),
    eventsFolder: text('eventsFolder', 'calendar'),
    dailyFolder: text('dailyFolder', 'daily'),
    dailyFormat: text('dailyFormat', 'YYYY-MM-DD'),
    dailyTemplate: text('dailyTemplate', ''),
  };
}
