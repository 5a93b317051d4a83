import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { activeLeaf, leafViewKind } from '../state/leaves';
import { touchCanvasCamera } from './boardCameras';
import { type SelectedItems, selectedItems } from './selectedItems';
import type { BoardSession } from './session';
import type { CanvasStore } from './store/CanvasStore';

/** What a board view registers for its leaf. */
export type CanvasSession = BoardSession;

/** The selected records, in the order of the file. */
export interface SelectedCanvasItems extends SelectedItems {
  readonly leafId: string;
  readonly path: string;
  readonly store: CanvasStore;
}

const sessions = signal<ReadonlyMap<string, CanvasSession>>(new Map());

/** Answers the function that takes it back, which leaves a later session of the leaf alone. */
export function registerCanvasSession(leafId: string, session: CanvasSession): () => void {
  sessions.value = new Map(sessions.peek()).set(leafId, session);
  if (session.mode.peek() !== 'embed') touchCanvasCamera(session.path);
  return () => {
    if (sessions.peek().get(leafId) !== session) return;
    sessions.value = new Map([...sessions.peek()].filter(([id]) => id !== leafId));
  };
}

/** The session of the board that the open leaf shows. */
export const activeCanvasSession: ReadonlySignal<CanvasSession | null> = computed(() => {
  const leaf = activeLeaf.value;
  return leaf && leafViewKind(leaf) === 'canvas' ? (sessions.value.get(leaf.id) ?? null) : null;
});

export const activeCanvasSelection: ReadonlySignal<SelectedCanvasItems | null> = computed(() => {
  const session = activeCanvasSession.value;
  if (!session?.leafId) return null;
  const { leafId, path, store } = session;
  return { leafId, path, store, ...selectedItems(store) };
});
