import { computed, type ReadonlySignal, signal } from '@preact/signals';
import type { CanvasEdgeRecord, CanvasNodeRecord, InkStroke } from '../bridge/records/boards';
import { activeLeaf, leafViewKind } from '../state/leaves';
import { touchCanvasCamera } from './boardCameras';
import { canvasEdgeIndex, canvasNodeIndex, canvasStrokeIndex } from './document/readCanvas';
import type { BoardSession } from './session';
import type { CanvasStore } from './store/CanvasStore';

/** What a board view registers for its leaf. */
export type CanvasSession = BoardSession;

/** The selected records, in the order of the file. */
export interface SelectedCanvasItems {
  readonly leafId: string;
  readonly path: string;
  readonly store: CanvasStore;
  readonly nodes: readonly CanvasNodeRecord[];
  readonly edges: readonly CanvasEdgeRecord[];
  readonly strokes: readonly InkStroke[];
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

/** Of the board that the open leaf shows. */
export const activeCanvasSession: ReadonlySignal<CanvasSession | null> = computed(() => {
  const leaf = activeLeaf.value;
  return leaf && leafViewKind(leaf) === 'canvas' ? (sessions.value.get(leaf.id) ?? null) : null;
});

export const activeCanvasSelection: ReadonlySignal<SelectedCanvasItems | null> = computed(() => {
  const session = activeCanvasSession.value;
  if (!session?.leafId) return null;
  const { leafId, path, store } = session;
  const [doc, selection] = [store.doc.value, store.selection.value];
  return {
    leafId,
    path,
    store,
    nodes: selected(canvasNodeIndex(doc), selection.nodes),
    edges: selected(canvasEdgeIndex(doc), selection.edges),
    strokes: selected(canvasStrokeIndex(doc), selection.strokes),
  };
});

function selected<Item>(index: ReadonlyMap<string, Item>, ids: ReadonlySet<string>): Item[] {
  return ids.size === 0 ? [] : [...index].flatMap(([id, item]) => (ids.has(id) ? [item] : []));
}
