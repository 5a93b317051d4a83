/*
 * Builds the settings part of a folder's menu: reading view, width, sorting, note type, design
 * system, icon for items and pinning. Sorting, type and design share one shape: a list of radio
 * entries and a last entry that takes the folder's own choice back. Each submenu works out what is
 * set on the folder, what is ticked and what the folder would follow, and `settingMenu` turns that
 * into entries. Undefined stands for "nothing set here" throughout.
 */
import type { MenuEntry } from '../../shared/menu/menuState';
import { dirName } from '../../shared/pathParts';
import { openIconPicker } from '../../state/explorer/iconPicker';
import {
  defaultIconOf,
  effectiveFolderType,
  folderDesignOf,
  folderSortOf,
  folderTypeOf,
  folderViewOf,
  setFolderDesign,
  setFolderSort,
  setFolderType,
  setFolderView,
} from '../../state/explorer/layoutEntries';
import { preferences } from '../../state/settings/preferences';
import { designSystemForPath, designSystemsList } from '../../state/vault/designSystems';
import { typeChoices, typeLabel } from '../../state/vault/noteTypes';
import { typePropertyUsable } from '../../state/vault/reservedProperties';
import { openFolder, pinItem } from './sharedEntries';

interface InheritedSetting<Id> {
  readonly choices: readonly { readonly id: Id; readonly label: string; readonly icon?: string }[];
  /**
   * May be an inherited value, so it can differ from `own`: a folder without its own sorting still
   * has one ticked.
   */
  readonly checked: Id | undefined;
  /** What is set on exactly this folder. */
  readonly own: Id | undefined;
  /** The label of the entry that takes the folder's own choice back. */
  readonly follow: string;
  /**
   * Undefined takes the folder's own choice back.
   */
  readonly set: (id: Id | undefined) => void;
}

/**
 * The last entry is disabled when `own` is undefined, as there is nothing to take back. It goes by
 * `own` and not by `checked`, which may be inherited.
 */
function settingMenu<Id>({ choices, checked, own, follow, set }: InheritedSetting<Id>): MenuEntry[] {
  return [
    ...choices.map(({ id, label, icon = 'tag' }) => ({
      label,
      icon,
      radio: true,
      checked: id === checked,
      run: () => set(id),
    })),
    'sep',
    { label: follow, icon: 'corner-down-left', disabled: own === undefined, run: () => set(undefined) },
  ];
}

/**
 * `as const` narrows the ids to three literals, from which `settingMenu` infers what `set`
 * receives.
 */
const sortChoices = [
  { id: 'name', label: 'Name (A→Z)', icon: 'arrow-down-up' },
  { id: 'modified', label: 'Recently modified', icon: 'clock' },
  { id: 'manual', label: 'Manual', icon: 'list' },
] as const;

function folderSortMenu(folder: string): MenuEntry[] {
  // With nothing set here and 'name' in the preferences, "Name (A→Z)" is ticked and "Follow the
  // vault (name)" is disabled. Once 'manual' is chosen, that is ticked and the last entry can be
  // used.
  const own = folderSortOf(folder)?.sort;
  const { treeSort } = preferences.value;
  return settingMenu({
    choices: sortChoices,
    checked: own ?? treeSort,
    own,
    follow: `Follow the vault (${treeSort})`,
    set: (sort) => setFolderSort(folder, { sort }),
  });
}

function folderDesignMenu(folder: string): MenuEntry[] {
  const systems = designSystemsList();
  // A disabled line explains why there is nothing to choose; `settingMenu` would show only a
  // separator and the last entry.
  if (systems.length === 0) return [{ label: 'No design systems in this vault', disabled: true }];
  // Design systems are told apart by name, which is both id and label. The last label looks the
  // system up for the parent: for 'a/b' it names the one of 'a'.
  return settingMenu({
    choices: systems.map(({ name }) => ({ id: name, label: name, icon: 'paintbrush' })),
    checked: designSystemForPath(folder)?.name,
    own: folderDesignOf(folder),
    follow: `Follow the vault (${designSystemForPath(dirName(folder))?.name ?? 'none'})`,
    set: (name) => setFolderDesign(folder, name),
  });
}

function folderTypeMenu(folder: string): MenuEntry[] {
  const own = folderTypeOf(folder);
  const inherited = effectiveFolderType(dirName(folder));
  // Unlike the other two, this ticks only the folder's own type. An inherited one is named in the
  // last label instead, so without an own type no choice is ticked.
  return settingMenu({
    choices: typeChoices(),
    checked: own,
    own,
    follow: `Follow the parent (${inherited === undefined ? 'none' : typeLabel(inherited)})`,
    set: (id) => setFolderType(folder, id),
  });
}

/** How a folder's page opens, and what its items get from it. */
export function folderSettingsItems(folder: string): MenuEntry[] {
  const view = folderViewOf(folder);
  // The folder's own mode wins over the preference. Width has no preference behind it: whatever
  // isn't 'full' counts as not full.
  const isRead = (view?.mode ?? preferences.value.folderPageMode) === 'read';
  const isFull = view?.width === 'full';
  const viewed = openFolder();
  return [
    {
      label: 'Opens in reading view',
      icon: 'book-open',
      checked: isRead,
      // Writes 'live' or 'read' outright, so after one switch the folder has its own mode and no
      // longer follows the preference.
      run: () => setFolderView(folder, { mode: isRead ? 'live' : 'read' }),
    },
    {
      label: 'Full width',
      icon: 'columns-2',
      checked: isFull,
      // Switching off stores undefined and not a second width.
      run: () => setFolderView(folder, { width: isFull ? undefined : 'full' }),
    },
    { label: 'Sort', icon: 'arrow-down-up', items: folderSortMenu(folder) },
    ...(typePropertyUsable() ? [{ label: 'Note type', icon: 'tag', items: folderTypeMenu(folder) }] : []),
    { label: 'Design system', icon: 'paintbrush', items: folderDesignMenu(folder) },
    {
      label: defaultIconOf(folder) ? 'Change icon for items…' : 'Set icon for items…',
      icon: 'sparkles',
      // The prefix tells the icon for the folder's items from the icon of the folder itself, which
      // is asked for with the bare path.
      run: () => openIconPicker(`items:${folder}`),
    },
    ...(viewed === null || viewed === folder ? [] : [pinItem(viewed, folder)]),
  ];
}
