import { baseName } from '../shared/pathParts';
import type { VaultEntry } from './records/vault';

/** The note that stands for a folder: "Garden/Garden.md". The vault's root has none. */
export function folderNotePath(folder: string): string | null {
  const name = baseName(folder);
  return name ? `${folder}/${name}.md` : null;
}

const recentCanvasLimit = 8;

/** The last items of a list that still exist, newest first. */
export function recentExisting(
  ordered: readonly string[],
  existing: ReadonlySet<string>,
  limit = recentCanvasLimit,
): string[] {
  return ordered
    .filter((path) => existing.has(path))
    .reverse()
    .slice(0, limit);
}

/** Paths of the entries that changed last. */
export function newestPaths(entries: readonly VaultEntry[], limit = 5): string[] {
  return entries
    .toSorted((a, b) => b.mtime_ms - a.mtime_ms || a.path.localeCompare(b.path))
    .slice(0, limit)
    .map((entry) => entry.path);
}
