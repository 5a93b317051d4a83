import { signal } from '@preact/signals';
import type { KeyState, RemoteSpace, SharedFolder } from '../../bridge/records/sharing';
import { isAtOrUnder } from '../../shared/pathParts';
import { cleanFolderPath } from './sharedFolderRules';

// Only `refreshSharing` writes these.

/** The shared folders of this vault. */
export const spaces = signal<readonly SharedFolder[]>([]);

/** The shared folders of the account. */
export const remoteSpaces = signal<readonly RemoteSpace[]>([]);

export const keyState = signal<KeyState>({ state: 'none' });

/** Why the last refresh failed. */
export const sharingError = signal<string | null>(null);

/** Whether the account's service offers no sharing. */
export const sharingUnavailable = signal(false);

/** The innermost shared folder that holds a path. */
export function spaceForPath(path: string): SharedFolder | null {
  const cleaned = cleanFolderPath(path);
  const around = spaces.value.filter(({ prefix }) => prefix === '' || isAtOrUnder(cleaned, prefix));
  return around.sort((a, b) => b.prefix.length - a.prefix.length)[0] ?? null;
}

export function isShared(path: string): boolean {
  return spaceForPath(path) !== null;
}

/** The shared folder that is exactly this path. */
export function spaceAtPrefix(path: string): SharedFolder | null {
  const cleaned = cleanFolderPath(path);
  return spaces.value.find(({ prefix }) => prefix === cleaned) ?? null;
}

export function remoteSpace(id: string): RemoteSpace | null {
  return remoteSpaces.value.find((space) => space.id === id) ?? null;
}
