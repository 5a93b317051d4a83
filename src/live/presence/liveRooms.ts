import { signal } from '@preact/signals';
import type { LiveRoom as HostRoom } from '../../bridge/records/sharing';
import { folderPathSet } from '../../bridge/vaultTree';
import { baseName } from '../../shared/pathParts';

/** The room of a shared folder, of the whole vault, or with `file` of one shared file. */
export interface LiveRoom extends HostRoom {
  readonly file: boolean;
}

export const liveRooms = signal<readonly LiveRoom[]>([]);

/** The connection to other people. Nothing is sent unless it is "open". */
export const liveState = signal('off');

/** Whether a room's prefix names a single file, as the vault's tree has it now. */
export function isFilePrefix(prefix: string): boolean {
  return prefix !== '' && !folderPathSet.value.has(prefix);
}

/** A vault path as the people of a room know it; null when it lies outside. */
export function pathInSpace(path: string, { prefix, file }: LiveRoom): string | null {
  if (prefix === '') return path;
  if (file) return path === prefix ? baseName(path) : null;
  return path.startsWith(`${prefix}/`) ? path.slice(prefix.length + 1) : null;
}

/** The reverse of `pathInSpace`. */
export function vaultPathFromSpace(path: string, { prefix, file }: LiveRoom): string | null {
  if (prefix === '') return path;
  if (file) return path === baseName(prefix) ? prefix : null;
  return `${prefix}/${path}`;
}

/** The innermost room that a vault path lies in. */
export function roomFor(path: string, rooms: readonly LiveRoom[]): LiveRoom | null {
  const around = rooms.filter((room) => pathInSpace(path, room) !== null);
  return around.sort((a, b) => b.prefix.length - a.prefix.length)[0] ?? null;
}
