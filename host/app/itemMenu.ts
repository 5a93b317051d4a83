import type { ExplorerNode } from '../../src/bridge/records/explorer';
import { askForNewName } from '../../src/shared/dialog/askForName';
import type { MenuEntry } from '../../src/shared/menu/menuState';
import { moveToMenuItem } from '../../src/shared/menu/moveToItem';
import { dirName, joinPath } from '../../src/shared/pathParts';
import { toast } from '../../src/shared/toast/toast';
import { currentRoute } from './currentRoute';
import { telling } from './failures';
import { moveItem, renameItem, trashItem } from './fileChanges';
import { nodeAt } from './fileRows';
import { newItemEntries } from './newItems';
import { snapshot } from './snapshot';

/** A file or folder, as far as its menu needs to know it. */
export type MenuTarget = Pick<ExplorerNode, 'p' | 'n' | 'd' | 'fn'>;

type OnMoved = (path: string | null) => void;

/**
 * What can be done with a file or folder from the list, or while it is open. `onMoved` hears of its new path, null when
 * it was deleted, and of the old one when it had to stay.
 */
export function itemMenu(target: MenuTarget, onMoved?: OnMoved): readonly MenuEntry[] {
  const { p: path, n: name, d: isFolder } = target;
  const following = (work: () => Promise<string | null>) => telling(() => followMove(path, work, onMoved));
  const moveTo = (folder: string) =>
    following(async () => {
      const moved = joinPath(folder, name);
      await moveItem(path, moved);
      const moveBack = async () => {
        await moveItem(moved, path);
        return path;
      };
      const undo = () => followMove(moved, moveBack, currentRoute.peek()?.path === moved ? onMoved : undefined);
      toast(`Moved ${name} to ${folder || 'the vault root'}`, { label: 'Undo', run: telling(undo) });
      return moved;
    })();
  const trash = async () => {
    const trashed = await trashItem(path);
    toast(`Moved ${name} to ${trashed.path}`, { label: 'Undo', run: telling(trashed.putBack) });
    return null;
  };
  const folders = foldersOutside(snapshot.peek()?.root ?? [], path);
  return [
    ...(isFolder ? [{ label: 'New', icon: 'plus', items: newItemEntries(path) }, 'sep' as const] : []),
    { label: 'Rename', icon: 'pencil', run: telling(() => askAndRename(target, onMoved)) },
    moveToMenuItem(path, folders, (folder) => folder !== dirName(path), moveTo),
    { label: 'Delete', icon: 'trash-2', danger: true, run: following(trash) },
  ];
}

async function followMove(path: string, work: () => Promise<string | null>, onMoved?: OnMoved): Promise<void> {
  let now: string | null = path;
  try {
    now = await work();
  } finally {
    onMoved?.(now);
  }
}

/** Asks for another name. `onMoved` is told as by the menu, unless nobody gave one. */
export async function askAndRename(target: MenuTarget, onMoved?: OnMoved): Promise<void> {
  const { p: path, n, d: isFolder } = target;
  const inFolder = (name: string) => joinPath(dirName(path), name);
  const isTaken = (name: string) => nodeAt(snapshot.peek()?.root ?? [], inFolder(name)) !== undefined;
  const name = await askForNewName({ name: n, isFolder, isTaken });
  if (name === null) return;
  const rename = async () => {
    await renameItem(target, name);
    return inFolder(name);
  };
  await followMove(path, rename, onMoved);
}

function foldersOutside(nodes: readonly ExplorerNode[], path: string): readonly string[] {
  return nodes.flatMap(({ p, d, c = [] }) => (d && p !== path ? [p, ...foldersOutside(c, path)] : []));
}
