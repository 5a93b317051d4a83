/**
 * The document that says how a vault's files and folders are presented (icons, covers, pins, their order): its maps are
 * keyed by path. What isn't known of it stays as it is.
 */

import { baseName, dirName, isAtOrUnder, joinPath, movedPath } from './pathParts';
import { isPlainObject, isText } from './recordRules';

/** Takes along all that the layout says of a renamed or moved path and of what lies in it, and the covers that show it. */
export function movedLayout<Layout extends object>(layout: Layout, from: string, to: string): Layout {
  const [oldName, newName] = [baseName(from), baseName(to)];
  const moved = (path: unknown) => (isText(path) ? movedPath(path, from, to) : path);
  const ordered = (names: readonly unknown[], folder: string) => {
    if (folder !== dirName(from))
      return folder === dirName(to) && !names.includes(newName) ? [...names, newName] : names;
    return dirName(to) === folder
      ? names.map((name) => (name === oldName ? newName : name))
      : names.filter((name) => name !== oldName);
  };
  return withEntries(layout, (name, map) =>
    Object.entries(map)
      // Left of a file that was once called so.
      .filter(([key]) => !isAtOrUnder(key, to) || !Object.hasOwn(map, movedPath(key, to, from)))
      .map(([key, entry]) => {
        if (name === 'covers' && isPlainObject(entry)) return [moved(key), { ...entry, path: moved(entry.path) }];
        if (name === 'pinned' && Array.isArray(entry)) return [moved(key), entry.map(moved)];
        return [moved(key), name === 'order' && Array.isArray(entry) ? ordered(entry, key) : entry];
      }),
  );
}

/** The layout without all that it says of paths that are gone: a new file of such a name begins without an icon. */
export function prunedLayout<Layout extends object>(layout: Layout, isGone: (path: string) => boolean): Layout {
  return withEntries(layout, (name, map) =>
    Object.entries(map)
      .filter(([key]) => !isGone(key))
      .map(([key, entry]) => {
        if (!Array.isArray(entry)) return [key, entry];
        return [key, entry.filter((item) => !isText(item) || !isGone(name === 'order' ? joinPath(key, item) : item))];
      })
      .filter(([, entry]) => !Array.isArray(entry) || entry.length > 0),
  );
}

function withEntries<Layout extends object>(
  layout: Layout,
  entriesOf: (name: string, map: Readonly<Record<string, unknown>>) => unknown[][],
): Layout {
  const members = Object.entries(layout).map(([name, map]) => [
    name,
    isPlainObject(map) ? Object.fromEntries(entriesOf(name, map)) : map,
  ]);
  return Object.fromEntries(members);
}
