/*
 * Puts together the menu of a file from shared entries, entries that features have registered, and
 * a few of its own. The list is built anew on each call, so registered entries and disabled states
 * are those of that moment.
 */
import { isMarkdownPath } from '../../bridge/fileKind';
import type { MenuEntry } from '../../shared/menu/menuState';
import { dirName } from '../../shared/pathParts';
import { newCanvasFromNote } from '../../state/files/createFiles';
import { openNote } from '../../state/navigate';
import { addedItems } from './addedItems';
import { newItemsMenu } from './folderMenu';
import {
  addToRibbonItems,
  fileIconItems,
  fileTailItems,
  openInMenu,
  pinToOpenFolderItems,
  renameItem,
} from './sharedEntries';

/** What can be done with a file. `rename` is for what isn't called by its file's name. */
export function fileMenu(path: string, rename = renameItem(path)): MenuEntry[] {
  // New items and the terminal go beside the file: for 'notes/plan.md' that is 'notes'.
  const folder = dirName(path);
  // Offered below for Markdown files only.
  const mapItem = { label: 'New canvas from links', icon: 'workflow', run: () => newCanvasFromNote(path) };
  return [
    { label: 'Open', icon: 'file-text', run: () => openNote(path) },
    { label: 'Open in…', icon: 'columns-2', desktopOnly: true, items: openInMenu(path) },
    'sep',
    { label: 'New', icon: 'plus', items: newItemsMenu(folder) },
    ...(isMarkdownPath(path) ? [mapItem] : []),
    ...addedItems('file', path),
    'sep',
    rename,
    ...fileIconItems(path),
    ...pinToOpenFolderItems(path),
    ...addToRibbonItems(path, false),
    ...fileTailItems(path, folder),
  ];
}
