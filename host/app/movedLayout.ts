import { baseName, dirName } from '../../src/shared/pathParts';
import { isPlainObject, isText } from '../../src/shared/recordRules';
import { isInside } from '../core/vaultPath';

const isAtOrIn = (path: unknown, place: string): path is string =>
  isText(path) && (path === place || isInside(path, place));

/** Where something lies once `from` has moved. */
export function movedPath(path: string, from: string, to: string): string {
  return isAtOrIn(path, from) ? to + path.slice(from.length) : path;
}

/**
 * The explorer layout after a path has moved: each of its maps is keyed by path. What this app doesn't know of the
 * document stays as it is.
 */
export function movedLayout(layout: Record<string, unknown>, from: string, to: string): Record<string, unknown> {
  const moved = (path: unknown) => (isText(path) ? movedPath(path, from, to) : path);
  const ordered = (names: readonly unknown[]) =>
    dirName(from) === dirName(to)
      ? names.map((name) => (name === baseName(from) ? baseName(to) : name))
      : names.filter((name) => name !== baseName(from));
  const movedEntry = (map: string, key: string, entry: unknown) => {
    if (map === 'covers' && isPlainObject(entry)) return { ...entry, path: moved(entry.path) };
    if (map === 'pinned' && Array.isArray(entry)) return entry.map(moved);
    return map === 'order' && key === dirName(from) && Array.isArray(entry) ? ordered(entry) : entry;
  };
  return Object.fromEntries(
    Object.entries(layout).map(([name, map]) => {
      if (!isPlainObject(map)) return [name, map];
      const entries = Object.entries(map).map(([key, entry]) => [moved(key), movedEntry(name, key, entry)]);
      return [name, Object.fromEntries(entries)];
    }),
  );
}

/** The explorer layout once a path was deleted: a new file of that name begins without an icon. */
export function prunedLayout(layout: Record<string, unknown>, deleted: string): Record<string, unknown> {
  const keptNames = (map: string, key: string, entry: unknown) => {
    if (!Array.isArray(entry)) return entry;
    if (map === 'pinned') return entry.filter((path) => !isAtOrIn(path, deleted));
    return map === 'order' && key === dirName(deleted) ? entry.filter((name) => name !== baseName(deleted)) : entry;
  };
  return Object.fromEntries(
    Object.entries(layout).map(([name, map]) => {
      if (!isPlainObject(map)) return [name, map];
      const kept = Object.entries(map).filter(([key]) => !isAtOrIn(key, deleted));
      return [name, Object.fromEntries(kept.map(([key, entry]) => [key, keptNames(name, key, entry)]))];
    }),
  );
}
