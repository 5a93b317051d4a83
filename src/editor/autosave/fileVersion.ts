import { isConflict } from '../../bridge/hostErrors';
import { readMeta } from '../../bridge/indexLookups';
import { vaultStore } from '../../bridge/vaultStore';

/** A version of a file as the page knows it. */
export interface FileVersion {
  readonly text: string;
  /** What a write names to replace this version. "" where the host has none, as for a file that isn't there yet. */
  readonly hash: string;
  /** Milliseconds since the epoch. */
  readonly savedAt: number;
}

/**
 * The version on the disk; `known` itself when that is still the one. The text is always read, since the host's index may
 * lag behind the file. The hash is read first: one that is older than the text makes the next write fail and look again,
 * where a newer one would let it wipe a change out.
 */
export function readVersion(path: string, known?: FileVersion, metaOf = readMeta): FileVersion {
  const meta = metaOf(path);
  const text = vaultStore().readText(path);
  if (known && meta?.hash === known.hash && text === known.text) return known;
  return { text, hash: meta?.hash ?? '', savedAt: meta?.mtime_ms ?? Date.now() };
}

/**
 * Puts a text in the place of the version that it has grown from, and answers its hash. Fails when the file has another
 * one by now. A host may have no hash for a file: then its text decides. What is there already needs no write, which the disk
 * may refuse.
 */
export function replaceVersion(path: string, text: string, base: Pick<FileVersion, 'text' | 'hash'>): string {
  if (text === base.text && isOnDisk(path, base)) return base.hash;
  const isUnknown = base.hash === '' && vaultStore().exists(path);
  if (isUnknown && !isOnDisk(path, base)) throw new Error(`ORVU_CONFLICT: ${path} changed on disk`);
  try {
    return vaultStore().write(path, text, base.hash).hash;
  } catch (error) {
    if (!isUnknown || !isConflict(error)) throw error;
    // The host may have one by now. It is read before the text, as in `readVersion`.
    const hash = readMeta(path)?.hash ?? null;
    if (!isOnDisk(path, base)) throw error;
    return vaultStore().write(path, text, hash).hash;
  }
}

/** Whether the file still has the text of this version. */
export function isOnDisk(path: string, { text }: Pick<FileVersion, 'text'>): boolean {
  try {
    return vaultStore().readText(path) === text;
  } catch {
    return false;
  }
}

/** Lets the host's index catch up with a file, after a write was refused: its old hash would be refused again. */
export function refreshHash(path: string): void {
  try {
    vaultStore().reindexPath(path);
  } catch {
    // Reading the file tells what is wrong with it.
  }
}
