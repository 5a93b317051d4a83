import { readMeta } from '../../bridge/indexLookups';
import { type FileVersion, readVersion } from './fileVersion';
import { sharedTextOf } from './openSessions';
import { unsavedTextOf } from './unsavedTexts';

/** What an editor of a file starts with. */
export interface OpenedText {
  readonly text: string;
  /** The version of the file that the text has grown from: the only one that its first save may replace. */
  readonly base: FileVersion;
  /** What failed saves were to put in the place of `base`. One of it may be on the disk all the same. */
  readonly tried?: readonly string[];
  /** Of an editor that is still open, the versions that it has had on the disk before `base`. */
  readonly earlier?: readonly string[];
}

/**
 * Reads a file for an editor: `text` becomes the editor's text, and `autosaveSession` gets the whole. Fails with the
 * host's text when the file can't be read. Text of an earlier editor that could not be saved anywhere comes back here.
 * `metaOf` may answer from a cache: see `readVersion` on old hashes.
 */
export function openText(path: string, metaOf = readMeta): OpenedText {
  const unsaved = unsavedTextOf(path) ?? sharedTextOf(path);
  if (unsaved) return unsaved;
  const base = readVersion(path, undefined, metaOf);
  return { text: base.text, base };
}

/** What an editor starts with for a file that its first save will make. */
export function openNewText(path: string): OpenedText {
  return unsavedTextOf(path) ?? { text: '', base: { text: '', hash: '', savedAt: Date.now() } };
}
