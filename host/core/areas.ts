import { bundleMethods } from './bundleMethods';
import { fileMethods } from './files/fileMethods';
import type { HostOptions, MethodTable } from './host';
import { linkPreviewMethods } from './linkPreviews';
import type { Vault } from './vault';
import { metaMethods, type VaultIndex } from './vaultIndex';

/** What the methods of every area stand on. */
export interface Ground {
  readonly vault: Vault;
  readonly index: VaultIndex;
  readonly options: HostOptions;
}

/** One line for each area of the host. No two tables hold the same name. */
export const areas: readonly ((ground: Ground) => MethodTable)[] = [
  fileMethods,
  metaMethods,
  bundleMethods,
  linkPreviewMethods,
];
