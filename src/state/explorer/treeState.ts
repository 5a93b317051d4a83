import { batch, type ReadonlySignal, signal } from '@preact/signals';
import { folderPathSet, vaultFolders } from '../../bridge/vaultTree';
import { dirName, isAtOrUnder } from '../../shared/pathParts';
import { activeNotePath } from '../leaves';
import { patchWorkspaceState, workspaceState } from '../workspaceState';
import type { WorkspaceState } from '../workspaceStateFormat';

export type SidebarView = WorkspaceState['sidebarView'];

const expanded = signal<ReadonlySet<string>>(new Set());
const reveals = signal(0);
const sidebarView = signal<SidebarView>('files');

/** The folders that the tree of files shows open. */
export const expandedFolders: ReadonlySignal<ReadonlySet<string>> = expanded;

export const selectedTreePath = signal<string | null>(null);

/** Goes up whenever the selected row should be scrolled into view. */
export const revealCounter: ReadonlySignal<number> = reveals;

export const currentSidebarView: ReadonlySignal<SidebarView> = sidebarView;

function setExpandedFolders(folders: ReadonlySet<string>): void {
  expanded.value = folders;
  patchWorkspaceState({ treeExpanded: [...folders] });
}

function setEachExpanded(folders: readonly string[], open: boolean): void {
  const changed = new Set(expanded.peek());
  for (const folder of folders) {
    if (open) changed.add(folder);
    else changed.delete(folder);
  }
  if (changed.size !== expanded.peek().size) setExpandedFolders(changed);
}

export function setFolderExpanded(folder: string, open: boolean): void {
  setEachExpanded([folder], open);
}

/** Opens or closes a folder and all folders in it. */
export function setSubtreeExpanded(folder: string, open: boolean): void {
  setEachExpanded([folder, ...vaultFolders.peek().filter((path) => isAtOrUnder(path, folder))], open);
}

/** Opens the folders above a path and selects it. */
export function revealPath(path: string): void {
  const above: string[] = [];
  for (let folder = dirName(path); folder !== ''; folder = dirName(folder)) above.unshift(folder);
  batch(() => {
    setEachExpanded(above, true);
    selectedTreePath.value = path;
    reveals.value++;
  });
}

/** Where new items go: to what is selected, else to what is open, else to the vault's root. */
export function currentFolder(): string {
  const path = selectedTreePath.value ?? activeNotePath.value ?? '';
  return folderPathSet.value.has(path) ? path : dirName(path);
}

export function setSidebarView(view: SidebarView): void {
  if (view === sidebarView.peek()) return;
  sidebarView.value = view;
  patchWorkspaceState({ sidebarView: view });
}

/** Called once by the start-up list. */
export function startTreeState(): void {
  expanded.value = new Set(workspaceState().treeExpanded);
  sidebarView.value = workspaceState().sidebarView;
}
