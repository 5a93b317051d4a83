import { notifyNoteWritten } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { reportVaultError } from '../../bridge/vaultTree';
import { onPageLeaving } from '../../shared/onPageLeaving';
import { movedPath } from '../../shared/pathParts';
import { onPathMoved } from '../../state/files/pathMoves';
import { replaceVersion } from './fileVersion';
import type { OpenedText } from './openText';

/** How long a text waits that the disk would not take, before it is saved again, in milliseconds. */
export const retryMs = 5000;

interface UnsavedText {
  /** Follows the file when the page moves it. */
  path: string;
  readonly tryAgain: () => void;
  readonly stopRetrying: () => void;
}

const unsavedTexts = new Map<OpenedText, UnsavedText>();

/**
 * Holds the text of a closed editor that neither its file nor a copy would take. It comes back with the next editor of
 * the file, or is written as soon as that works: into the file while nobody else has changed it, else into a copy.
 */
export function parkUnsavedText(path: string, opened: OpenedText): void {
  const tryAgain = () => {
    if (savedInFile(parked.path, opened) || keptInCopy(parked.path, opened)) forgetUnsavedText(opened);
  };
  const timer = setInterval(tryAgain, retryMs);
  const stopListening = onPageLeaving(tryAgain);
  const stopFollowing = onPathMoved((from, to) => {
    parked.path = movedPath(parked.path, from, to);
  });
  const stopRetrying = () => {
    clearInterval(timer);
    stopListening();
    stopFollowing();
  };
  const parked: UnsavedText = { path, tryAgain, stopRetrying };
  unsavedTexts.set(opened, parked);
}

/** Tries at once to save the texts that wait. Answers the files of those that still do. */
export function saveUnsavedTexts(): readonly string[] {
  for (const { tryAgain } of [...unsavedTexts.values()]) tryAgain();
  return [...unsavedTexts.values()].map(({ path }) => path);
}

export function unsavedTextOf(path: string): OpenedText | undefined {
  return [...unsavedTexts].find(([, parked]) => parked.path === path)?.[0];
}

/** Stops holding a text that an editor has taken over, or that is safe. */
export function forgetUnsavedText(opened: OpenedText): void {
  unsavedTexts.get(opened)?.stopRetrying();
  unsavedTexts.delete(opened);
}

function savedInFile(path: string, { text, base }: OpenedText): boolean {
  try {
    replaceVersion(path, text, base);
  } catch {
    return false;
  }
  notifyNoteWritten(path);
  return true;
}

function keptInCopy(path: string, { text, base }: OpenedText): boolean {
  try {
    const copy = vaultStore().conflictSidecar(path, text, base.hash, 'editor');
    reportVaultError(`${path} could not be saved; your version is in ${copy}`);
    return true;
  } catch {
    // Why was told when the editor closed.
    return false;
  }
}
