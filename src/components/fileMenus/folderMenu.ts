/*
 * Builds the menu of a folder, and the "New" submenu that files share with it. Each entry of that
 * submenu asks for a name and then passes folder and name to its own maker function. The folder
 * menu mixes these with shared entries, folder settings and what features registered, and reads
 * the state anew on each call.
 */
import { askForFirstName } from '../../shared/dialog/askForName';
import type { MenuEntry, MenuItem } from '../../shared/menu/menuState';
import { toast } from '../../shared/toast/toast';
import { folderNoteOf } from '../../state/explorer/folderListing';
import { setSubtreeExpanded } from '../../state/explorer/treeState';
import { newBase, newCanvas, newFolder, newNote, newPage, newSheet } from '../../state/files/createFiles';
import { openNote } from '../../state/navigate';
import { createTaskNote } from '../../state/tasks/createTask';
import { addedItems } from './addedItems';
import { folderSettingsItems } from './folderSettingsMenu';
import {
  addToRibbonItems,
  copyItem,
  deleteTailItems,
  iconCoverItems,
  moveToItem,
  openInMenu,
  renameItem,
} from './sharedEntries';

/**
 * Takes folder and name in the order that `newItem` passes them, like the makers from the files
 * state.
 */
function newTask(folder: string, title: string): void {
  const path = createTaskNote(folder, title);
  // A null path means that no note was made, so nothing is announced.
  if (path !== null) toast(`Made ${path}`, { label: 'Open', run: () => openNote(path) });
}

/** Asks for a name first: nothing is made without one. */
function newItem(label: string, icon: string, folder: string, make: (folder: string, name: string) => void): MenuItem {
  // The label of the entry is also what the question is asked with. Null means that no name was
  // given, and `make` isn't called.
  const run = async () => {
    const name = await askForFirstName(label);
    if (name !== null) make(folder, name);
  };
  // The menu gets a plain function: `void` drops the promise, so nothing waits for the name.
  return { label, icon, run: () => void run() };
}

/** What can be made in a folder. */
export function newItemsMenu(folder: string): MenuEntry[] {
  return [
    newItem('New note', 'file-plus', folder, newNote),
    newItem('New task', 'square-check', folder, newTask),
    newItem('New folder', 'folder-plus', folder, newFolder),
    newItem('New base', 'table', folder, newBase),
    newItem('New canvas', 'workflow', folder, newCanvas),
    newItem('New sheet', 'sheet', folder, newSheet),
    newItem('New page', 'file-code', folder, newPage),
  ];
}

function folderNoteItems(folder: string): MenuEntry[] {
  const note = folderNoteOf(folder);
  // The separator belongs to these entries and goes with them. Returned alone, it would stand
  // right after the one before it in the folder menu.
  if (note === null) return [];
  return [
    { label: 'Open folder note', icon: 'file-text', run: () => openNote(note) },
    { label: 'Open folder note in new tab', icon: 'columns-2', run: () => openNote(note, { newTab: true }) },
    'sep',
  ];
}

/** What can be done with a folder. */
export function folderMenu(path: string): MenuEntry[] {
  // The folder is passed twice to `deleteTailItems`, as what is deleted and as where a terminal
  // opens; a file passes its parent for the second. 'publish' entries come before 'sharing' ones.
  return [
    { label: 'Open', icon: 'folder-open', run: () => openNote(path) },
    { label: 'Open in…', icon: 'columns-2', items: openInMenu(path) },
    'sep',
    ...folderNoteItems(path),
    { label: 'New', icon: 'plus', items: newItemsMenu(path) },
    'sep',
    renameItem(path),
    ...iconCoverItems(path, true),
    ...addToRibbonItems(path, true),
    ...folderSettingsItems(path),
    moveToItem(path),
    copyItem('Copy path', 'copy', path),
    ...addedItems('publish', path),
    ...addedItems('sharing', path),
    'sep',
    { label: 'Expand all under', icon: 'chevrons-up-down', run: () => setSubtreeExpanded(path, true) },
    { label: 'Collapse all under', icon: 'chevrons-down-up', run: () => setSubtreeExpanded(path, false) },
    ...deleteTailItems(path, path),
  ];
}
