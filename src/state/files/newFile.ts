import { isConflict } from '../../bridge/hostErrors';
import { vaultStore } from '../../bridge/vaultStore';
import { filePathSet, folderPathSet } from '../../bridge/vaultTree';
import { joinPath } from '../../shared/pathParts';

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
  const has = (path: string) => refused.has(path) || filePathSet.peek().has(path) || folderPathSet.peek().has(path);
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
