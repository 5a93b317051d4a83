import { batch, signal } from '@preact/signals';

/** One value for each leaf. Reading subscribes; a write that changes nothing tells nobody. */
function perLeaf<T>(initial: T) {
  const values = signal<ReadonlyMap<string, T>>(new Map());
  return {
    get: (leafId: string): T => values.value.get(leafId) ?? initial,
    set(leafId: string, value: T): void {
      if ((values.peek().get(leafId) ?? initial) !== value) values.value = new Map(values.peek()).set(leafId, value);
    },
  };
}

const noKeys: ReadonlySet<string> = new Set();
const openThreads = perLeaf<string | null>(null);
const cursors = perLeaf<string | null>(null);
const bulks = perLeaf(noKeys);

/** The conversation in the reader. */
export const mailOpenThread = openThreads.get;

/** The key of the row that keys act on. */
export const mailCursor = cursors.get;
export const setMailCursor = cursors.set;

/** The keys of the checked rows. */
export const mailBulkSelection = bulks.get;

/** The cursor follows to `row`, which in a list of single messages is not the thread. */
export function setMailOpenThread(leafId: string, thread: string | null, row = thread): void {
  batch(() => {
    openThreads.set(leafId, thread);
    if (row !== null) cursors.set(leafId, row);
  });
}

export function toggleMailBulk(leafId: string, key: string): void {
  const keys = new Set(bulks.get(leafId));
  if (!keys.delete(key)) keys.add(key);
  bulks.set(leafId, keys.size > 0 ? keys : noKeys);
}

/** Unchecks the rows that have left the list: nobody sees any more that they are. */
export function keepMailBulk(leafId: string, shown: ReadonlySet<string>): void {
  const keys = bulks.get(leafId);
  const kept = [...keys].filter((key) => shown.has(key));
  if (kept.length < keys.size) bulks.set(leafId, kept.length > 0 ? new Set(kept) : noKeys);
}

export function clearMailBulk(leafId: string): void {
  bulks.set(leafId, noKeys);
}

export function clearMailSelection(leafId: string): void {
  batch(() => {
    openThreads.set(leafId, null);
    cursors.set(leafId, null);
    clearMailBulk(leafId);
  });
}
