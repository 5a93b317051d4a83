/*
 * Makes the entries that the menus of files and folders have in common: opening, moving, renaming,
 * icons, pinning, copying and deleting. Most functions return a list to be spread into a menu, and
 * the ones for a single entry return just that. State is read while the menu is built, so what is
 * disabled reflects that moment, and the work itself happens in `run`. The tail functions bring
 * their own leading separator, so a caller must not end with one before them.
 */
import { openVaultFileWith } from '../../bridge/services/files';
import { vaultFolders } from '../../bridge/vaultTree';
import { copyToClipboard } from '../../shared/copyToClipboard';
import type { MenuEntry, MenuItem } from '../../shared/menu/menuState';
import { moveToMenuItem } from '../../shared/menu/moveToItem';
import { baseName, dirName, fileStem } from '../../shared/pathParts';
import { shortcutLabel } from '../../shared/shortcuts/shortcutKeys';
import { toast } from '../../shared/toast/toast';
import { addCover } from '../../state/explorer/addCover';
import { openIconPicker } from '../../state/explorer/iconPicker';
import { iconOf, pinnedOf, pinPath, setIcon } from '../../state/explorer/layoutEntries';
import { iconAndCover, removeCover, removeNoteIcon } from '../../state/explorer/pageIcons';
import { duplicatePath } from '../../state/files/createFiles';
import { askToRename, moveIntoFolder, moveTargetPath, trashPath } from '../../state/files/moveFiles';
import { activeLeaf, activePane } from '../../state/leaves';
import { openInSplit, openNote } from '../../state/navigate';
import { addToRibbon, isInRibbon, ribbonPathItem } from '../../state/ribbon';
import { planSharedFolderMoves } from '../../state/sharing/sharedFolderRules';
import { spaces } from '../../state/sharing/sharedFolders';
import { openTerminal } from '../../state/terminals';
import { wikilinkTo } from '../../state/vault/linkTargets';
import { addedItems } from './addedItems';

/** Offers the vault's root, and every folder that the item can go to. */
export function moveToItem(path: string): MenuItem {
  // A folder is offered only if the move has a target path there and the rules of shared folders
  // don't refuse it. The order matters: the plan needs a target that isn't null.
  const canTake = (folder: string) => {
    const target = moveTargetPath(path, folder);
    return target !== null && !('refused' in planSharedFolderMoves(spaces.value, path, target, () => false));
  };
  // The same check decides what is listed, while the move itself is left to `moveIntoFolder`.
  return moveToMenuItem(path, vaultFolders.value, canTake, (folder) => moveIntoFolder(path, folder));
}

export function openInMenu(path: string): MenuEntry[] {
  const pane = activePane.value;
  // Both directions share this, and their shortcuts differ only in Shift: down has it, right
  // doesn't. Without an active pane there is nothing to split, so both are disabled.
  const split = (direction: 'right' | 'down') => ({
    kbd: shortcutLabel('\\', { shift: direction === 'down' }),
    disabled: !pane,
    // `pane` is the one that was active when the menu was built, not when the entry is chosen.
    run: () => openInSplit(pane?.id, direction, path),
  });
  return [
    { label: 'Right', icon: 'columns-2', ...split('right') },
    { label: 'Down', icon: 'rows-3', ...split('down') },
    { label: 'New tab', icon: 'plus', run: () => openNote(path, { newTab: true }) },
  ];
}

export function renameItem(path: string): MenuItem {
  // F2 is only shown here; this entry doesn't bind the key.
  return { label: 'Rename', icon: 'pencil', kbd: 'F2', run: () => void askToRename(path) };
}

/** The menu items for the icon that the layout gives a file. */
export function fileIconItems(path: string): MenuEntry[] {
  // Removing stays in the menu but is disabled without an icon, so the entries keep their places.
  // Null is what clears the icon.
  return [
    { label: 'Change icon…', icon: 'sparkles', run: () => openIconPicker(path) },
    { label: 'Remove icon', icon: 'x', disabled: !iconOf(path), run: () => setIcon(path, null) },
  ];
}

/** The menu items for the icon and the cover of a page, wherever they are stored. */
export function iconCoverItems(path: string, isFolder: boolean): MenuEntry[] {
  // Removing gets this whole record and not just the path, because the icon and the cover can be
  // stored in different places.
  const page = iconAndCover(path, isFolder);
  const { icon, iconSource, cover } = page;
  // The wording goes by `icon`, but removing goes by `iconSource`: only an icon with a source can
  // be taken away.
  return [
    { label: icon ? 'Change icon…' : 'Add icon…', icon: 'sparkles', run: () => openIconPicker(path) },
    { label: 'Remove icon', icon: 'x', disabled: !iconSource, run: () => removeNoteIcon(page, path) },
    { label: cover ? 'Change cover…' : 'Add cover…', icon: 'image', run: () => void addCover(path) },
    { label: 'Remove cover', icon: 'x', disabled: !cover, run: () => removeCover(page, path) },
  ];
}

/** The folder whose page is open, or null. */
export function openFolder(): string | null {
  const leaf = activeLeaf.value;
  // A folder page is a leaf of kind 'folder', with the folder's path as its target. Other kinds
  // have targets too, so the kind must be checked first.
  return leaf?.kind === 'folder' ? leaf.target : null;
}

export function pinItem(folder: string, path: string): MenuItem {
  // The fallback is for a folder whose base name is empty.
  const name = baseName(folder) || 'the vault';
  const run = () => {
    // `pinPath` tells whether it pinned, and only then is there a message.
    if (pinPath(folder, path)) toast(`Pinned ${baseName(path)} to ${name}`);
  };
  return { label: `Pin to ${name}`, icon: 'pin', run };
}

/** The menu item that pins a page to the open folder page; none for what that lists anyway. */
export function pinToOpenFolderItems(path: string): MenuEntry[] {
  const folder = openFolder();
  // With 'a' open, 'a/x.md' gets no entry because the page lists it already, while 'a/b/x.md' gets
  // one.
  if (!folder || folder === dirName(path)) return [];
  // A page that is pinned already keeps the entry, but disabled.
  return [{ ...pinItem(folder, path), disabled: pinnedOf(folder).includes(path) }];
}

export function addToRibbonItems(path: string, isFolder: boolean): MenuEntry[] {
  // One item serves the check, the adding and the message, so all three speak of the same thing.
  const item = ribbonPathItem(path, isFolder);
  const run = () => {
    addToRibbon(item);
    toast(`Added ${item.label} to the ribbon`);
  };
  return [{ label: 'Add to ribbon', icon: 'layout-panel-left', disabled: isInRibbon(item), run }];
}

export function copyItem(label: string, icon: string, text: string): MenuItem {
  // The message repeats the text in full, so this suits short texts such as paths and links.
  return { label, icon, run: () => void copyToClipboard(text, `Copied ${text}`) };
}

/** The end of both menus. A terminal would open in `folder`. */
export function deleteTailItems(path: string, folder: string): MenuEntry[] {
  // `folder` is apart from `path` because a file can't be a working directory.
  const terminal = () => openTerminal({ dir: folder, harness: 'default' });
  // Opening a terminal and revealing are marked for the desktop only, deleting isn't. Deleting
  // acts on `path`, never on `folder`, which for a file is its parent.
  return [
    'sep',
    { label: 'Open terminal here', icon: 'terminal', desktopOnly: true, run: terminal },
    { label: 'Reveal in Finder', icon: 'folder-open', desktopOnly: true, run: () => openVaultFileWith(path) },
    'sep',
    { label: 'Delete', icon: 'trash-2', danger: true, run: () => trashPath(path) },
  ];
}

/** The second half of a file's menu. */
export function fileTailItems(path: string, folder: string): MenuEntry[] {
  // The link to copy is made when the menu is built, with the file's stem passed along. Everything
  // from the terminal down comes from `deleteTailItems`, so a change there shows in both menus.
  return [
    'sep',
    ...addedItems('sharing', path),
    'sep',
    { label: 'Make a copy', icon: 'file-plus', run: () => duplicatePath(path) },
    moveToItem(path),
    copyItem('Copy path', 'copy', path),
    copyItem('Copy wikilink', 'link', wikilinkTo(path, '', fileStem(path))),
    ...deleteTailItems(path, folder),
  ];
}
