import { computed } from '@preact/signals';
import { isConflict } from '../../bridge/hostErrors';
import { vaultStore } from '../../bridge/vaultStore';
import { filePathSet, folderPathSet, vaultFilePaths, vaultFolders } from '../../bridge/vaultTree';
import { joinPath } from '../../shared/pathParts';

/** The same place, however its letters are written: disks differ in what they tell apart. */
function isRespelled(path: string, other: string): boolean {
  return path.normalize().toLowerCase() === other.normalize().toLowerCase();
}

/** Everything that lies in the vault, with accents in one spelling. */
const listedPaths = computed(
  () => new Set([...vaultFilePaths.value, ...vaultFolders.value].map((path) => path.normalize())),
);

/**
 * Whether something lies at a path, other than the file or folder `moved` that is to get it. A host may put what it moves
 * over that, may know no folders by `exists`, and may find a file by any spelling of its name.
 */
export function isTaken(path: string, moved = ''): boolean {
  if (!isRespelled(path, moved)) return listedPaths.peek().has(path.normalize()) || vaultStore().exists(path);
  return path !== moved && (filePathSet.peek().has(path) || folderPathSet.peek().has(path));
}

/** The first of "Name.md", "Name 2.md", "Name 3.md" … that isn't taken. `extension` has its dot, or is "". */
export function uniquePath(
  folder: string,
  base: string,
  extension: string,
  taken: Pick<ReadonlySet<string>, 'has'>,
): string {
  let path = joinPath(folder, base + extension);
  for (let number = 2; taken.has(path); number++) path = joinPath(folder, `${base} ${number}${extension}`);
  return path;
}

/** A host that refuses this many names in a row would refuse all. */
const mostRefusals = 1000;

/**
 * Makes a file under the first free name and answers its path. `create` must fail with a conflict where a file is: the
 * page's list of files may be old, so only the host knows which name is free.
 */
export function createAtFreePath(
  folder: string,
  base: string,
  extension: string,
  create: (path: string) => void,
): string {
  const refused = new Set<string>();
  const has = (path: string) => refused.has(path) || listedPaths.peek().has(path.normalize());
  for (;;) {
    const path = uniquePath(folder, base, extension, { has });
    try {
      create(path);
      return path;
    } catch (error) {
      if (!isConflict(error) || refused.size === mostRefusals) throw error;
      refused.add(path);
    }
  }
}

/** Writes a file under the first free name, never over another, and answers its path. Refreshing the tree is the caller's. */
export function writeNewFile(folder: string, base: string, extension: string, content: string | Uint8Array): string {
  return createAtFreePath(folder, base, extension, (path) => vaultStore().write(path, content, ''));
}

/** Writes a file at exactly this path. False, and nothing written, when there is one already. */
export function writeIfMissing(path: string, content: string | Uint8Array): boolean {
  try {
    vaultStore().write(path, content, '');
    return true;
  } catch (error) {
    if (isConflict(error)) return false;
    throw error;
  }
}
