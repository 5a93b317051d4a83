import { signal } from '@preact/signals';

interface WindowInfo {
  readonly slot: number;
  readonly role: 'primary';
  /** What the window was opened to show. */
  readonly initial: null;
}

/** The desktop numbers its windows; a phone has one. */
const windowInfo: WindowInfo = { slot: 0, role: 'primary', initial: null };

const windowSlot = windowInfo.slot;

export const currentWindowRole = signal(windowInfo.role);

/** Which window looks after an open file. The desktop fills this in. */
export const windowOwners = signal<ReadonlyMap<string, number>>(new Map());

/** The other window that has a file open; null when this one may change it. */
export function windowOwnerOf(path: string): number | null {
  const slot = windowOwners.value.get(path);
  return slot === undefined || slot === windowSlot ? null : slot;
}
