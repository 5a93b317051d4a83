import { reportVaultError } from '../../bridge/vaultTree';
import { EventHub } from '../../shared/eventHub';

// Paths here name a file, or a folder with all it holds: see `isAtOrUnder` and `movedPath`.

const beforeHub = new EventHub<string>();
const movedHub = new EventHub<readonly [from: string, to: string]>();
const trashedHub = new EventHub<string>();

/** Called before the page renames, moves or deletes a path: the time to save. A listener that throws prevents it. */
export function beforePathMove(listener: (path: string) => void): () => void {
  return beforeHub.on(listener);
}

/** Called when the page has renamed or moved a path, or has found an open file where somebody else has moved it. */
export function onPathMoved(listener: (from: string, to: string) => void): () => void {
  return movedHub.on(([from, to]) => listener(from, to));
}

/** Called when the page has put a path into the trash, before the tree is read again. */
export function onPathTrashed(listener: (path: string) => void): () => void {
  return trashedHub.on(listener);
}

/** Fails when the path must stay where it is. */
export function preparePathMove(path: string): void {
  beforeHub.deliver(path);
}

export function notifyPathMoved(from: string, to: string): void {
  movedHub.deliverToAll([from, to], reportVaultError);
}

export function notifyPathTrashed(path: string): void {
  trashedHub.deliverToAll(path, reportVaultError);
}
