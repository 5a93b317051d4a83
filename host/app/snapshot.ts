import { signal } from '@preact/signals';
import type { ExplorerSnapshot } from '../../src/bridge/records/explorer';
import { readableFailure } from './failures';
import { nodeAt } from './fileRows';
import { callHost } from './hostRoute';

/** What the page last told of the vault: files, icons, lists of tasks, calendars. Null until it has. */
export const snapshot = signal<ExplorerSnapshot | null>(null);

/** Why the files can't be read; null while they can. */
export const vaultFilesError = signal<string | null>(null);

export function takeSnapshot(told: ExplorerSnapshot): void {
  snapshot.value = told;
  vaultFilesError.value = null;
  // An empty vault and one that can't be read look the same in a snapshot.
  if (told.root.length > 0) return;
  callHost('tree').catch((error: unknown) => {
    if (snapshot.peek() === told) vaultFilesError.value = readableFailure(error);
  });
}

/** Whether the file list has a folder at this path, whatever its name looks like. */
export function isListedFolder(path: string): boolean {
  return nodeAt(snapshot.peek()?.root ?? [], path)?.d === true;
}

/** Whether a path leads to a folder, listed or not. Every file has an entry in the index. */
export async function isFolder(path: string): Promise<boolean> {
  const [exists, meta] = await Promise.all([callHost('exists', path), callHost('meta', path)]);
  return exists && meta === null;
}
