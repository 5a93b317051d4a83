import { baseName, dirName } from '../../src/shared/pathParts';
import { failure } from './failures';
import type { FileStat, VaultFiles } from './host';
import { isInside } from './vaultPath';

type Item = FileStat & { readonly bytes: Uint8Array };

const noBytes = new Uint8Array();

/** Files in memory, and a way to change them as another program would. */
export interface MemoryFiles extends VaultFiles {
  /** Tells the host that something else changed these paths. */
  changedOutside(paths: readonly string[]): void;
  /** Takes a file away, or a folder with all it holds. */
  remove(path: string): void;
}

export function memoryFiles(): MemoryFiles {
  const items = new Map<string, Item>();
  let lastTime = 0;
  let report: (paths: readonly string[]) => void = () => {};

  /** No two changes have the same time, however fast they follow each other or whatever the clock does. */
  function nextTime(): number {
    lastTime = Math.max(Date.now(), lastTime + 0.01);
    return lastTime;
  }

  function put(path: string, folder: boolean, bytes: Uint8Array): FileStat {
    const changed = nextTime();
    const item = { folder, size: bytes.length, changed, created: items.get(path)?.created ?? changed, bytes };
    items.set(path, item);
    return item;
  }

  function makeFolder(path: string): void {
    if (path === '' || items.get(path)?.folder) return;
    if (items.has(path)) throw failure(`${path} is a file, not a folder`);
    makeFolder(dirName(path));
    put(path, true, noBytes);
  }

  return {
    stat: (path) => (path === '' ? { folder: true, size: 0, changed: 0, created: 0 } : (items.get(path) ?? null)),
    list: (folder) =>
      [...items]
        .filter(([path]) => dirName(path) === folder)
        .map(([path, item]) => ({ ...item, name: baseName(path) })),
    read(path) {
      const item = items.get(path);
      if (!item || item.folder) throw failure(`${path} is no file`);
      return item.bytes;
    },
    write(path, bytes, lastCheck) {
      if (items.get(path)?.folder) throw failure(`${path} is a folder`);
      makeFolder(dirName(path));
      lastCheck?.();
      return put(path, false, bytes.slice());
    },
    makeFolder,
    move(from, to) {
      makeFolder(dirName(to));
      for (const [path, item] of [...items]) {
        if (path !== from && !isInside(path, from)) continue;
        items.delete(path);
        items.set(to + path.slice(from.length), item);
      }
    },
    remove(path) {
      for (const inside of [...items.keys()]) {
        if (inside === path || isInside(inside, path)) items.delete(inside);
      }
    },
    onOutsideChange(listener) {
      report = listener;
    },
    changedOutside: (paths) => report(paths),
  };
}
