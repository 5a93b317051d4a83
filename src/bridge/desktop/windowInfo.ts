import { signal } from '@preact/signals';

/** The desktop numbers its windows; a phone has one. */
export const windowSlot = 0;

export const currentWindowRole = signal<'primary'>('primary');

/** Which window looks after an open file. The desktop fills this in. */
export const windowOwners = signal<ReadonlyMap<string, number>>(new Map());

/** The other window that has a file open; null when this one may change it. */
export function windowOwnerOf(path: string): number | null {
  const slot = windowOwners.value.get(path);
  return slot === undefined || slot === windowSlot ? null : slot;
}
