import { batch, type ReadonlySignal, signal } from '@preact/signals';
import { openJsonObjectFile } from '../../bridge/userFiles';
import { vaultStore } from '../../bridge/vaultStore';
import { filePathSet, folderPathSet, vaultPath } from '../../bridge/vaultTree';
import { toast } from '../../shared/toast/toast';
import { writeNewFile } from '../files/newFile';
import { invalidateDesignSystems } from '../vault/designSystems';
import { builtinTypes } from '../vault/noteTypes';
import { invalidatePageLooks } from '../vault/pageLooks';
import { type ExplorerLayout, emptyLayout, explorerLayoutPath, normaliseLayout } from './layoutFormat';
import { mergeWithDiskLayout, pruneLayout } from './layoutMerge';

export const explorerSaveDelayMs = 400;

const current = signal(emptyLayout);

/** How files and folders are presented. Every change is a new object; without a change it stays the same one. */
export const explorerLayout: ReadonlySignal<ExplorerLayout> = current;

/** What the file held when it was last read or written. Null while it never could be read. */
let lastWrittenLayout: ExplorerLayout | null = null;
let saveTimer: ReturnType<typeof setTimeout> | undefined;
let changedSinceReload = false;
let isUnsaved = false;

/** "broken": it holds a text that is no layout of a known version. "unreadable": the host gave none. */
function readLayoutFile(): ExplorerLayout | 'broken' | 'unreadable' {
  try {
    const file = openJsonObjectFile(explorerLayoutPath);
    if (file.kind === 'missing') return emptyLayout;
    return file.kind === 'object' ? (normaliseLayout(file.object, builtinTypes) ?? 'broken') : file.kind;
  } catch {
    return 'unreadable';
  }
}

/** What the file holds now; null when that can't be told. */
export function loadExplorerLayout(): ExplorerLayout | null {
  const found = vaultPath() === null ? emptyLayout : readLayoutFile();
  return typeof found === 'string' ? null : found;
}

/** Replaces the layout, and saves it a moment after the last change. */
export function setExplorerLayout(layout: ExplorerLayout): void {
  changedSinceReload = true;
  isUnsaved = true;
  clearTimeout(saveTimer);
  saveTimer = setTimeout(saveExplorerLayout, explorerSaveDelayMs);
  current.value = layout;
}

/** Saves now. */
export function flushExplorerLayout(): void {
  clearTimeout(saveTimer);
  saveExplorerLayout();
}

/** Saves now if a change waits, before the page goes away. */
export function flushPendingLayout(): void {
  if (isUnsaved) flushExplorerLayout();
}

/** Writes the layout, joined with what others have added to the file. A failure waits for the next change. */
export function saveExplorerLayout(): void {
  // Against a tree that isn't read yet, everything would be pruned.
  if (vaultPath() === null || filePathSet.peek().size === 0) return;
  const found = readLayoutFile();
  if (found === 'unreadable') return;
  const pruned = pruneLayout(current.peek(), filePathSet.peek(), folderPathSet.peek());
  const merged = found === 'broken' ? pruned : mergeWithDiskLayout(pruned, found, lastWrittenLayout);
  try {
    if (found === 'broken') keepUnreadText();
    vaultStore().write(explorerLayoutPath, JSON.stringify(merged, null, 2), null);
  } catch {
    return;
  }
  isUnsaved = false;
  adopt(merged);
}

function keepUnreadText(): void {
  const copy = writeNewFile('.orvu', 'explorer.unread', '.json', vaultStore().readText(explorerLayoutPath));
  toast(`${explorerLayoutPath} could not be read; its text is kept in ${copy}`, undefined, 'error');
}

/** Follows a change of the file. What was changed here goes into it first; a file that can't be read changes nothing. */
export function reloadExplorerLayout(): void {
  if (changedSinceReload) flushExplorerLayout();
  changedSinceReload = false;
  const loaded = loadExplorerLayout();
  if (loaded) adopt(loaded);
}

const sameJson = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b);

/** Takes what the file holds. The host reads design systems and page looks from there, so its answers may differ now. */
function adopt(stored: ExplorerLayout): void {
  const before = lastWrittenLayout ?? emptyLayout;
  lastWrittenLayout = stored;
  batch(() => {
    if (!sameJson(stored, current.peek())) current.value = stored;
    if (!sameJson(stored.folderDesign, before.folderDesign)) invalidateDesignSystems();
    if (!sameJson(stored.pageStyle, before.pageStyle)) invalidatePageLooks();
  });
}

/** Called once by the start-up list. */
export function startExplorerLayout(): void {
  lastWrittenLayout = loadExplorerLayout();
  current.value = lastWrittenLayout ?? emptyLayout;
}
