import type { MenuEntry } from '../../shared/menu/menuState';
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

/** What can be made in a folder. */
export function newItemsMenu(folder: string): MenuEntry[] {
  return [
    { label: 'New note', icon: 'file-plus', run: () => newNote(folder) },
    { label: 'New task', icon: 'square-check', run: () => createTaskNote(folder, 'New task') },
    { label: 'New folder', icon: 'folder-plus', run: () => newFolder(folder) },
    { label: 'New base', icon: 'table', run: () => newBase(folder) },
    { label: 'New canvas', icon: 'workflow', run: () => newCanvas(folder) },
    { label: 'New sheet', icon: 'sheet', run: () => newSheet(folder) },
    { label: 'New page', icon: 'file-code', run: () => newPage(folder) },
  ];
}

function folderNoteItems(folder: string): MenuEntry[] {
  const note = folderNoteOf(folder);
  if (note === null) return [];
  return [
    { label: 'Open folder note', icon: 'file-text', run: () => openNote(note) },
    { label: 'Open folder note in new tab', icon: 'columns-2', run: () => openNote(note, { newTab: true }) },
    'sep',
  ];
}

/** What can be done with a folder. */
export function folderMenu(path: string): MenuEntry[] {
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
