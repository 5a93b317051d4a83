import { setFileOrigin } from '../shared/html/cleanAddress';
import type { InitOptions } from './records/page';
import { isUserId } from './userFiles';

/** What the host tells about the vault and its user when the page starts. */
export interface VaultSettings extends Pick<InitOptions, 'vaultRoot' | 'assetOrigin'> {
  readonly userId: unknown;
}

let settings: VaultSettings & { readonly userId: string } = {
  vaultRoot: null,
  assetOrigin: `${location.origin}/vault`,
  userId: 'local',
};
let bundleOrigin = location.origin;

/** Called once, before anything reads the vault. A user id of another form counts as "local". */
export function setVaultSettings({ vaultRoot, assetOrigin, userId }: VaultSettings): void {
  // A host may leave out what is null.
  settings = { vaultRoot: vaultRoot ?? null, assetOrigin, userId: isUserId(userId) ? userId : 'local' };
  setFileOrigin(assetOrigin);
}

/** The open vault, or null. */
export function currentVault(): { readonly id: string; readonly path: string } | null {
  const { vaultRoot } = settings;
  return vaultRoot === null ? null : { id: vaultRoot, path: vaultRoot };
}

/** Where files of the vault and of the app's bundle are found. */
export function resourceLocations(): { readonly fileOrigin: string; readonly resourceDir: string } {
  return { fileOrigin: settings.assetOrigin, resourceDir: 'bundle:resources' };
}

/** "local", or the account's lower-case UUID. */
export function currentUserId(): string {
  return settings.userId;
}

export function setAppOrigin(origin: string): void {
  bundleOrigin = origin;
}

/** Where the app's own documents and scripts come from. */
export function appOrigin(): string {
  return bundleOrigin;
}
