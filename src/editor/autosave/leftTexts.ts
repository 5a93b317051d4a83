import { vaultStore } from '../../bridge/vaultStore';
import { reportVaultError } from '../../bridge/vaultTree';
import type { OpenedText } from './openText';

const retryMs = 5000;

interface LeftText {
  readonly path: string;
  readonly opened: OpenedText;
  readonly timer: ReturnType<typeof setInterval>;
}

const leftTexts = new Set<LeftText>();

/**
 * Holds the text of a closed editor that neither its file nor a copy would take. It comes back with the next editor of
 * the file, or goes into a copy as soon as one can be written.
 */
export function leaveText(path: string, opened: OpenedText): void {
  const left: LeftText = { path, opened, timer: setInterval(() => keepInCopy(left), retryMs) };
  leftTexts.add(left);
}

export function leftTextOf(path: string): OpenedText | undefined {
  return [...leftTexts].find((left) => left.path === path)?.opened;
}

/** An editor has taken the text over. */
export function forgetLeftText(opened: OpenedText): void {
  for (const left of leftTexts) {
    if (left.opened === opened) forget(left);
  }
}

function forget(left: LeftText): void {
  clearInterval(left.timer);
  leftTexts.delete(left);
}

function keepInCopy(left: LeftText): void {
  const { path, opened } = left;
  let copy: string;
  try {
    copy = vaultStore().conflictSidecar(path, opened.text, opened.base.hash, 'editor');
  } catch {
    // Told when the editor was closed, and tried again.
    return;
  }
  forget(left);
  reportVaultError(`${path} could not be saved; your version is in ${copy}`);
}
