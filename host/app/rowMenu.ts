/*
 * Builds the menu of a row in the file list, and the item that makes a new folder. Each action
 * runs through `telling`, which hands a failure to `tellFailure`. The folders to move to are read
 * from the snapshot when the menu is built, so a later snapshot doesn't change them.
 */
import type { ExplorerNode } from '../../src/bridge/records/explorer';
import { prompt } from '../../src/shared/dialog/dialogState';
import type { MenuEntry, MenuItem } from '../../src/shared/menu/menuState';
import { dirName, joinPath, splitExtension } from '../../src/shared/pathParts';
import { toast } from '../../src/shared/toast/toast';
import { tellFailure } from './failures';
import { createFolder, moveItem, renameItem, trashItem } from './fileChanges';
import { snapshot } from './snapshot';

const telling = (work: () => Promise<void>) => () => void work().catch(tellFailure);

/** The menu of a row in the file list. What lies in the vault's root stands on no folder page, so it has no other. */
export function rowMenu(node: ExplorerNode): readonly MenuEntry[] {
  const { p: path, n: name } = node;
  const moveTo = (folder: string): MenuItem => ({
    label: folder || 'Vault root',
    icon: 'folder',
    disabled: folder === dirName(path),
    run: telling(async () => {
      // Awaited first, so a failed move is never announced as done.
      await moveItem(path, joinPath(folder, name));
      toast(`Moved ${name} to ${folder || 'the vault root'}`);
    }),
  });
  const folders = ['', ...foldersOutside(snapshot.peek()?.root ?? [], path)];
  const trash = async () => void toast(`Moved ${name} to ${await trashItem(path)}`);
  return [
    { label: 'Rename…', icon: 'pencil', run: telling(() => askForName(node)) },
    { label: 'Move to…', icon: 'corner-down-right', items: folders.map(moveTo) },
    'sep',
    { label: 'Delete', icon: 'trash-2', danger: true, run: telling(trash) },
  ];
}

/** Asks for a name and makes the folder in the vault's root. */
export const newFolderItem: MenuItem = {
  label: 'New folder',
  icon: 'folder-plus',
  run: telling(async () => {
    const name = await prompt({ title: 'New folder', label: 'Name', value: 'Untitled folder', confirmLabel: 'Create' });
    // A cancelled or blank prompt makes nothing.
    if (name?.trim()) await createFolder(name.trim());
  }),
};

async function askForName(node: ExplorerNode): Promise<void> {
  // A folder's name is offered whole, since a dot in it starts no extension.
  const { stem, extension } = node.d ? { stem: node.n, extension: '' } : splitExtension(node.n);
  const typed = (await prompt({ title: 'Rename', label: 'Name', value: stem, confirmLabel: 'Rename' }))?.trim();
  // The extension left out of the prompt is put back unless it was typed: for "Tea.md", both
  // "Mint" and "Mint.md" give "Mint.md".
  if (typed && typed !== stem) await renameItem(node, typed.endsWith(extension) ? typed : typed + extension);
}

function foldersOutside(nodes: readonly ExplorerNode[], path: string): readonly string[] {
  // Skipping the folder at `path` skips all below it too, so "Garden" can't be moved into itself
  // or into "Garden/Beds".
  return nodes.flatMap(({ p, d, c = [] }) => (d && p !== path ? [p, ...foldersOutside(c, path)] : []));
}
