/*
 * Gathers what the host's file list shows into one plain record. The walk through the vault is
 * cached in a computed value and collects the icons it meets; the rest is put together on each
 * call. Nodes name their icons by value, and each drawing stands once in the `icons` table,
 * however many nodes use it.
 */
import { computed } from '@preact/signals';
import type { ExplorerIcon, ExplorerNode, ExplorerSnapshot } from '../bridge/records/explorer';
import type { VaultEntry } from '../bridge/records/vault';
import { vaultFiles, vaultFolders, vaultTree } from '../bridge/vaultTree';
import { folderNoteOf, listFolderChildren } from '../state/explorer/folderListing';
import { iconOf } from '../state/explorer/layoutEntries';
import { treeIcon } from '../state/explorer/treeIcon';
import { savedPreferences } from '../state/settings/preferenceFiles';
import { preferences } from '../state/settings/preferences';
import { userState } from '../state/userState';
import { calendarSnapshot } from './calendarMembers';
import { snapshotIcon } from './exportedIcon';
import { taskScopeList } from './taskScopes';

/** Nearly all of a snapshot. Kept while tree, layout and settings stay: saving a note doesn't walk the vault again. */
const listedTree = computed(() => {
  // Filled by `nodeOf` as a side effect. `map` walks the whole tree before the return, so the set
  // is complete by then and isn't changed afterwards.
  const iconValues = new Set<string>();
  const root = listFolderChildren('', vaultTree.value).map((entry) => nodeOf(entry, iconValues));
  return { root, iconValues };
});

/**
 * Goes down depth first. A file ends the descent and has no `io`, `fn` or `c`; a folder has an
 * icon for each of its two states, and both must be collected for the table.
 */
function nodeOf(entry: VaultEntry, iconValues: Set<string>): ExplorerNode {
  const { path: p, name: n, kind: k } = entry;
  const i = treeIcon(entry, false);
  iconValues.add(i);
  if (!entry.is_dir) return { p, n, d: false, k, i };
  const io = treeIcon(entry, true);
  iconValues.add(io);
  const fn = folderNoteOf(p);
  const c = entry.children.map((child) => nodeOf(child, iconValues));
  // `fn` is left out, not null, for a folder without a folder note.
  return { p, n, d: true, k, i, io, ...(fn !== null && { fn }), c };
}

function exportedIcons(values: readonly string[]): Record<string, ExplorerIcon> {
  // Tree, scopes and ribbon may name the same icon, so duplicates go first. A value that yields no
  // icon gets no entry, and whoever looks it up has to expect that.
  const entries = [...new Set(values)].flatMap((value) => {
    const icon = snapshotIcon(value);
    return icon ? [[value, icon] as const] : [];
  });
  return Object.fromEntries(entries);
}

/** All that the host needs to draw its own file list. `root` stays the same list while nothing that shapes it changes. */
export function buildExplorerSnapshot(): ExplorerSnapshot {
  const { root, iconValues } = listedTree.value;
  // Two sets of preferences go out side by side: `sort` comes from those in effect here,
  // `vaultSort` and most of `vaultPrefs` from the saved ones. They can differ, so one can't stand
  // in for the other.
  const shown = preferences.value;
  const saved = savedPreferences();
  const { tasks } = userState();
  // Read once and used twice, so that the icons in the table belong to the very scopes that are
  // sent.
  const scopes = taskScopeList();
  const vaultIcon = iconOf('') ?? null;
  return {
    v: 1,
    files: vaultFiles.value.length,
    folders: vaultFolders.value.length,
    sort: shown.treeSort,
    vaultSort: saved.treeSort,
    badges: shown.treeExtBadges,
    taskNavStyle: shown.taskNavStyle,
    taskListColours: shown.taskListColours,
    weekStart: shown.weekStart,
    ignoredKeys: shown.calendarIgnoredKeys,
    canvasFolder: shown.canvasFolder,
    vaultPrefs: {
      hideAssets: saved.hideAssets,
      folderNoteRow: saved.folderNoteRow,
      treeExtBadges: saved.treeExtBadges,
      taskNavStyle: saved.taskNavStyle,
      taskListColours: saved.taskListColours,
      showDoneTasks: tasks.showDone,
    },
    root,
    icons: exportedIcons([
      ...iconValues,
      ...scopes.map(({ icon }) => icon),
      ...shown.ribbonItems.flatMap((item) => (item.kind === 'path' ? [item.icon] : [])),
      ...(vaultIcon === null ? [] : [vaultIcon]),
    ]),
    scopes,
    ribbon: shown.ribbon,
    ribbonItems: shown.ribbonItems,
    vaultIcon,
    calendar: calendarSnapshot(),
  };
}
