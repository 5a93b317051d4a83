import { sha256Hex } from './contentHash';

/**
 * Proves that a page of the vault is the file at `path`: only our server, which puts it there, and the app know the asset
 * origin with its key.
 */
export function pageProof(assetOrigin: string, path: string): string {
  return sha256Hex(new TextEncoder().encode(`${assetOrigin} ${path}`));
}
