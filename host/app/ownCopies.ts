import { computed, effect, signal } from '@preact/signals';
import type { VaultEntry, WatchEvent } from '../../src/bridge/records/vault';
import { whenIdle } from '../../src/shared/whenIdle';
import { copyMark, isOwnCopyOf } from '../core/files/conflictCopies';
import { isInside } from '../core/vaultPath';
import { openFile } from './currentRoute';
import { callHost, watchFiles } from './hostRoute';

/** Paths of the vault's conflict copies. Those of one file sort from old to new. */
export const conflictCopies = signal<readonly string[]>([]);

/** Copies whose text was saved in its file after all. Nobody needs to be told of them. */
const savedCopies = signal<readonly string[]>([]);

/** The newest copy that holds the user's own text of the open file; null when there is none. */
export const ownCopy = computed(() => {
  const path = openFile.value;
  if (path === null) return null;
  const isNews = (copy: string) => isOwnCopyOf(copy, path) && !savedCopies.value.includes(copy);
  return conflictCopies.value.findLast(isNews) ?? null;
});

/** The open file could not be saved for a while, and has its text now. */
export function passOverOwnCopy(): void {
  const copy = ownCopy.peek();
  if (copy !== null) savedCopies.value = [...savedCopies.peek(), copy];
}

const isOutdated = signal(true);
let readings = 0;

/** Keeps the copies current while a file is open. */
export function startOwnCopies(): void {
  void watchFiles((events) => {
    if (events.some(changesCopies)) isOutdated.value = true;
  });
  effect(() => {
    if (openFile.value === null || !isOutdated.value) return;
    isOutdated.value = false;
    // The host would list all files while the page waits for this one. The file list tells when the vault can't be read.
    whenIdle(() => void readCopies().catch(() => {}), { timeout: 500 });
  });
}

function changesCopies({ path, kind }: WatchEvent): boolean {
  return kind !== 'modify' && (copyMark.test(path) || conflictCopies.peek().some((copy) => isInside(copy, path)));
}

async function readCopies(): Promise<void> {
  const reading = ++readings;
  const tree = await callHost('tree');
  if (reading === readings) conflictCopies.value = copiesIn(tree).sort();
}

function copiesIn(entries: readonly VaultEntry[]): string[] {
  return entries.flatMap(({ path, name, is_dir, children }) => {
    if (is_dir) return copiesIn(children);
    return copyMark.test(name) ? [path] : [];
  });
}
