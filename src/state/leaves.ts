import { batch, computed, type ReadonlySignal, signal } from '@preact/signals';
import { type FileKind, fileKind } from '../bridge/fileKind';
import { sendHostEvent } from '../bridge/hostCall';
import { folderNotePath } from '../bridge/paths';

export type LeafKind =
  | 'note'
  | 'table'
  | 'folder'
  | 'search'
  | 'tasks'
  | 'calendar'
  | 'pomodoro'
  | 'mail'
  | 'mail-thread'
  | 'mail-compose'
  | 'voice'
  | 'terminal'
  | 'agent'
  | 'web'
  | 'diagnostics'
  | 'empty';

/** One open thing. */
export interface Leaf {
  readonly id: string;
  readonly kind: LeafKind;
  /** A path, the key of a list of tasks, or whatever else its kind shows. */
  readonly target: string | null;
  readonly title: string;
  /** Whether it holds text that isn't written yet. */
  readonly dirty: boolean;
  readonly history: readonly string[];
  readonly historyIndex: number;
  readonly mode: 'live' | 'read';
}

export interface Pane {
  readonly id: string;
  readonly leafIds: readonly string[];
  readonly activeLeafId: string;
}

/** The phone shows one leaf in one pane. */
export const singlePaneId = 'embed';

const openLeaves = signal<ReadonlyMap<string, Leaf>>(new Map());
const openPanes = signal<readonly Pane[]>([]);
const openPaneId = signal<string | null>(null);

export const leaves: ReadonlySignal<ReadonlyMap<string, Leaf>> = openLeaves;
export const panes: ReadonlySignal<readonly Pane[]> = openPanes;
export const activePaneId: ReadonlySignal<string | null> = openPaneId;

export const activePane = computed(
  () => panes.value.find((pane) => pane.id === activePaneId.value) ?? panes.value[0] ?? null,
);

export const activeLeaf = computed(() => leaves.value.get(activePane.value?.activeLeafId ?? '') ?? null);

export const activeLeafMode = computed(() => activeLeaf.value?.mode ?? 'live');

export const anyLeafDirty = computed(() => [...leaves.value.values()].some((leaf) => leaf.dirty));

/** The path of the open file; null while something else is open. */
export const activeNotePath = computed(() => {
  const leaf = activeLeaf.value;
  return leaf?.kind === 'note' || leaf?.kind === 'table' ? leaf.target : null;
});

/** The path of the open file or of the open folder's note; null while something else is open. */
export const activeDocumentPath = computed(() => {
  const leaf = activeLeaf.value;
  return leaf?.kind === 'folder' ? folderNotePath(leaf.target ?? '') : activeNotePath.value;
});

/** Where a leaf is shown, and so where its links come from. */
export function paneOfLeaf(leafId: string): string | null {
  return panes.value.find((pane) => pane.leafIds.includes(leafId))?.id ?? null;
}

/** Opens a leaf in place of the present one; null leaves nothing open. */
export function setSingleLeaf(leaf: Leaf | null): void {
  batch(() => {
    openLeaves.value = new Map(leaf ? [[leaf.id, leaf]] : []);
    openPanes.value = leaf ? [{ id: singlePaneId, leafIds: [leaf.id], activeLeafId: leaf.id }] : [];
    openPaneId.value = leaf ? singlePaneId : null;
  });
}

export function patchLeaf(leafId: string, patch: Partial<Leaf>): void {
  const leaf = leaves.peek().get(leafId);
  if (leaf) openLeaves.value = new Map([[leafId, { ...leaf, ...patch }]]);
}

/** Tells the host, too, which marks the open file. */
export function setLeafDirty(leafId: string, dirty: boolean): void {
  const leaf = leaves.peek().get(leafId);
  if (!leaf || leaf.dirty === dirty) return;
  patchLeaf(leafId, { dirty });
  sendHostEvent('dirty', { path: leaf.target, dirty });
}

/** Gives a leaf the new path of a file that was moved while it is open. The host knows already. */
export function setLeafTarget(leafId: string, target: string): void {
  patchLeaf(leafId, { target });
}

const mailKinds: readonly LeafKind[] = ['mail', 'mail-thread', 'mail-compose'];

/** What a leaf shows: the kind of its file, or the screen's own name. */
export function leafViewKind(leaf: Leaf | null): FileKind | LeafKind | 'none' {
  if (!leaf || leaf.kind === 'empty') return 'none';
  if (leaf.kind === 'note' || leaf.kind === 'table') return leaf.target ? fileKind(leaf.target) : 'none';
  if (leaf.kind === 'folder') return folderNotePath(leaf.target ?? '') ? 'folder' : 'none';
  return mailKinds.includes(leaf.kind) ? 'mail' : leaf.kind;
}
