import { readMeta } from '../../bridge/indexLookups';
import { vaultStore } from '../../bridge/vaultStore';
import { leftTextOf } from './leftTexts';

/** A version of a file as the page knows it. */
export interface FileVersion {
  readonly text: string;
  /** What a write names to replace this version. "" for a file that isn't there yet. */
  readonly hash: string;
  /** Milliseconds since the epoch. */
  readonly savedAt: number;
}

/** What an editor of a file starts with. */
export interface OpenedText {
  readonly text: string;
  /** The version of the file that the text has grown from: the only one that its first save may replace. */
  readonly base: FileVersion;
  /** What failed saves were to put in the place of `base`. One of it may be on the disk all the same. */
  readonly tried?: readonly string[];
}

/**
 * Reads a file for an editor: `text` becomes the editor's text, and `autosaveSession` gets the whole. Fails with the
 * host's text when the file can't be read. Text of an earlier editor that could not be saved anywhere comes back here.
 * `metaOf` may answer from a cache: see `readVersion` on old hashes.
 */
export function openText(path: string, metaOf = readMeta): OpenedText {
  const left = leftTextOf(path);
  if (left) return left;
  const base = readVersion(path, undefined, metaOf);
  return { text: base.text, base };
}

/** The same for a file that the first save will make. */
export function openNewText(path: string): OpenedText {
  return leftTextOf(path) ?? { text: '', base: { text: '', hash: '', savedAt: Date.now() } };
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

/** Whether the file still has the text of this version. */
export function isOnDisk(path: string, { text }: FileVersion): boolean {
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
