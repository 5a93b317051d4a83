import { baseName, dirName } from '../../src/shared/pathParts';
import { isPlainObject, isText } from '../../src/shared/recordRules';
import { isInside } from '../core/vaultPath';

/**
 * The explorer layout after a path has moved: each of its maps is keyed by path. What this app doesn't know of the
 * document stays as it is.
 */
export function movedLayout(layout: Record<string, unknown>, from: string, to: string): Record<string, unknown> {
  const moved = (path: unknown) =>
    isText(path) && (path === from || isInside(path, from)) ? to + path.slice(from.length) : path;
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
