import { readMeta } from '../../bridge/indexLookups';
import { vaultStore } from '../../bridge/vaultStore';
import { withFallback } from '../../shared/withFallback';
import { isOnDisk, replaceVersion } from './fileVersion';

/** A file beside the user's, with the text that could not take its place. */
export interface ConflictCopy {
  readonly path: string;
  readonly text: string;
  readonly hash: string;
}

/** Keeps a text, the user's or another one, in the copy that there is, else in a new one. Fails when neither can be written. */
export function keepInCopy(
  path: string,
  text: string,
  hash: string,
  copy: ConflictCopy | null,
  origin: 'editor' | 'external' = 'editor',
): ConflictCopy {
  if (copy?.text === text && isOnDisk(copy.path, copy)) return copy;
  return (copy && replaceCopy(copy, text)) ?? newCopy(path, text, hash, origin);
}

/** Null when the copy is no longer as it was left: then it belongs to whoever changed it. */
function replaceCopy(copy: ConflictCopy, text: string): ConflictCopy | null {
  try {
    return { path: copy.path, text, hash: replaceVersion(copy.path, text, copy) };
  } catch {
    return null;
  }
}

function newCopy(path: string, text: string, hash: string, origin: 'editor' | 'external'): ConflictCopy {
  const copy = vaultStore().conflictSidecar(path, text, hash, origin);
  return { path: copy, text, hash: readMeta(copy)?.hash ?? '' };
}

/** Takes away a copy whose text has come into its own file after all, unless somebody has written in it. */
export function removeCopy(copy: ConflictCopy): void {
  withFallback(() => isOnDisk(copy.path, copy) && vaultStore().trash(copy.path), null);
}
