import { batch, type ReadonlySignal, signal } from '@preact/signals';
import type { WatchEvent } from '../../bridge/records/vault';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { filePathSet, folderPathSet } from '../../bridge/vaultTree';
import { prunedLayout } from '../../shared/fileLayout';
import { sameJson } from '../../shared/mergeChanges';
import { dirName } from '../../shared/pathParts';
import { StateFile } from '../StateFile';
import { invalidateDesignSystems } from '../vault/designSystems';
import { builtinTypes } from '../vault/noteTypes';
import { invalidatePageLooks } from '../vault/pageLooks';
import { type ExplorerLayout, emptyLayout, explorerLayoutPath, normaliseLayout } from './layoutFormat';

const explorerSaveDelayMs = 400;

const file = new StateFile<ExplorerLayout>({
  path: () => explorerLayoutPath,
  read: (stored) => normaliseLayout(stored, builtinTypes),
  defaults: emptyLayout,
  saveDelayMs: explorerSaveDelayMs,
  tidy: (layout) => (deleted.size === 0 ? layout : prunedLayout(layout, isDeleted)),
  onStored: showStored,
  isTold: true,
});

const current = signal(emptyLayout);

/** How files and folders are presented. Every change is a new object; without a change it stays the same one. */
export const explorerLayout: ReadonlySignal<ExplorerLayout> = current;

/** What the file held when the host was last told to read it again. */
let told = emptyLayout;

/** Replaces the layout, and saves it a moment after the last change. */
export function setExplorerLayout(layout: ExplorerLayout): void {
  file.patch(layout);
  current.value = file.record;
}

/** Saves now if a change waits. */
export function flushExplorerLayout(): void {
  file.flush();
}

/** Follows a change of the file. What was changed here stays. */
export function reloadExplorerLayout(): void {
  file.reload();
}

/** The host reads design systems and page looks from the file, so its answers may differ now. */
function showStored(): void {
  const before = told;
  told = file.stored;
  deleted.clear();
  batch(() => {
    current.value = file.record;
    if (!sameJson(told.folderDesign, before.folderDesign)) invalidateDesignSystems();
    if (!sameJson(told.pageStyle, before.pageStyle)) invalidatePageLooks();
  });
}

/**
 * Paths that went away since the file was read. What else isn't in the tree may be on its way: a sync brings files in any
 * order, and the tree of the start is what the host remembered.
 */
const deleted = new Set<string>();

function noteDeletions(events: readonly WatchEvent[]): void {
  for (const { kind, path } of events) if (kind === 'delete') deleted.add(path);
}

function isDeleted(path: string): boolean {
  if (path === '' || filePathSet.peek().has(path) || folderPathSet.peek().has(path)) return false;
  return deleted.has(path) || isDeleted(dirName(path));
}

/** Called once by the start-up list. */
export function startExplorerLayout(): void {
  current.value = file.record;
  told = file.stored;
  onVaultChanges(noteDeletions);
}
