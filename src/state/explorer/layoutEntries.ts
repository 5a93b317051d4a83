import { computed } from '@preact/signals';
import { dirName } from '../../shared/pathParts';
import { explorerLayout, flushExplorerLayout, setExplorerLayout } from './explorerLayout';
import {
  type CoverEntry,
  entryAt,
  entryReaders,
  type FolderSort,
  type FolderView,
  type LayoutEntries,
  type LayoutMapName,
  type LayoutMaps,
  layoutMapEntries,
  type PageStyle,
  type SheetViewPrefs,
} from './layoutFormat';

const maps = computed((): LayoutMaps => explorerLayout.value);

function own<Name extends LayoutMapName>(name: Name, path: string): LayoutEntries[Name] | undefined {
  return entryAt<LayoutEntries[Name]>(maps.value[name], path);
}

/** The entry of a folder, else of the nearest folder above it, up to the vault's own. */
function nearest<Name extends LayoutMapName>(name: Name, folder: string): LayoutEntries[Name] | undefined {
  return own(name, folder) ?? (folder === '' ? undefined : nearest(name, dirName(folder)));
}

/** No entry, or an empty text, removes the one that is there. */
function store<Name extends LayoutMapName>(name: Name, path: string, entry?: LayoutEntries[Name] | null): void {
  const layout = explorerLayout.peek();
  const entries = new Map(layoutMapEntries(layout, name));
  if (entry) entries.set(path, entry);
  else entries.delete(path);
  setExplorerLayout({ ...layout, [name]: Object.fromEntries(entries) });
}

/** Members that the change gives as undefined go, and the entry with the last of them. */
function patch<Name extends 'folderView' | 'folderSort' | 'sheets'>(
  name: Name,
  path: string,
  change: LayoutEntries[Name],
): void {
  store(name, path, entryReaders[name]({ ...own(name, path), ...change }));
}

type TextOrNone = string | null | undefined;

// The getters follow the layout when they are called while rendering or in a `computed`.

export const iconOf = (path: string) => own('icons', path);
export const setIcon = (path: string, icon: TextOrNone) => store('icons', path, icon);

export const coverOf = (path: string) => own('covers', path);
export const storeCover = (path: string, cover: CoverEntry | null) => store('covers', path, cover);

export const folderViewOf = (folder: string) => own('folderView', folder);
export const setFolderView = (folder: string, change: FolderView) => patch('folderView', folder, change);

/** The icon that exactly this folder gives its items. */
export const defaultIconOf = (folder: string) => own('defaultIcons', folder);
/** The icon that an item gets from the folders above it. */
export const inheritedDefaultIcon = (path: string) => nearest('defaultIcons', dirName(path));
export const setDefaultIcon = (folder: string, icon: TextOrNone) => store('defaultIcons', folder, icon);

export const folderSortOf = (folder: string) => own('folderSort', folder);
export const setFolderSort = (folder: string, change: FolderSort) => patch('folderSort', folder, change);

/** The name of the template for new notes in a folder. */
export const effectiveFolderTemplate = (folder: string) => nearest('folderTemplate', folder);

/** The type that is set on exactly this folder. */
export const folderTypeOf = (folder: string) => own('folderType', folder);
/** The type of new notes in a folder. */
export const effectiveFolderType = (folder: string) => nearest('folderType', folder);
export const setFolderType = (folder: string, type: TextOrNone) => store('folderType', folder, type);

export const sheetSettingsOf = (path: string) => own('sheets', path);
export const setSheetSettings = (path: string, change: SheetViewPrefs) => patch('sheets', path, change);

export const folderDesignOf = (folder: string) => own('folderDesign', folder);

/** Saved at once: the host reads it from the file. */
export function setFolderDesign(folder: string, name: TextOrNone): void {
  store('folderDesign', folder, name);
  flushExplorerLayout();
}

export const pageStyleOf = (path: string) => own('pageStyle', path);

/** Saved at once: the host reads it from the file. */
export function storePageStyle(path: string, style?: PageStyle | null): void {
  store('pageStyle', path, style);
  flushExplorerLayout();
}

const noPins: readonly string[] = [];

/** What stands at the top of a folder's page, in the order of pinning. */
export const pinnedOf = (folder: string) => own('pinned', folder) ?? noPins;

/** Pins a path to a folder. False for the vault's root, the folder itself and what is pinned there already. */
export function pinPath(folder: string, path: string): boolean {
  const pins = pinnedOf(folder);
  if (path === '' || path === folder || pins.includes(path)) return false;
  store('pinned', folder, [...pins, path]);
  return true;
}

export function unpinPath(folder: string, path: string): void {
  const pins = own('pinned', folder);
  if (pins) store('pinned', folder, entryReaders.pinned(pins.filter((pin) => pin !== path)));
}
