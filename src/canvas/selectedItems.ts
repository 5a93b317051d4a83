import type { CanvasEdgeRecord, CanvasFile, CanvasNodeRecord, InkStroke } from '../bridge/records/boards';
import { editBoard } from './commands/editBoard';
import { type CanvasPatch, patchEdges, patchNodes, patchStrokes } from './document/editCanvas';
import { canvasEdgeIndex, canvasNodeIndex, canvasStrokeIndex } from './document/readCanvas';
import type { BoardSession } from './session';
import type { CanvasSelection, CanvasStore } from './store/CanvasStore';

/** The selected records of a board, each kind in the order of the file. */
export interface SelectedItems {
  readonly nodes: readonly CanvasNodeRecord[];
  readonly edges: readonly CanvasEdgeRecord[];
  readonly strokes: readonly InkStroke[];
}

/** Gives the change of one record; null leaves it as it is. */
export type PatchOf<Item> = (item: Item) => CanvasPatch<Item> | null;

/** What becomes of each selected record, by its kind. */
export interface SelectionPatch {
  readonly nodes?: PatchOf<CanvasNodeRecord> | undefined;
  readonly edges?: PatchOf<CanvasEdgeRecord> | undefined;
  readonly strokes?: PatchOf<InkStroke> | undefined;
}

function selected<Item>(index: ReadonlyMap<string, Item>, ids: ReadonlySet<string>): Item[] {
  return ids.size === 0 ? [] : [...index.keys()].filter((id) => ids.has(id)).flatMap((id) => index.get(id) ?? []);
}

/** The selected records. Tracked. */
export function selectedItems(store: CanvasStore): SelectedItems {
  const [doc, selection] = [store.doc.value, store.selection.value];
  return {
    nodes: selected(canvasNodeIndex(doc), selection.nodes),
    edges: selected(canvasEdgeIndex(doc), selection.edges),
    strokes: selected(canvasStrokeIndex(doc), selection.strokes),
  };
}

/** Every card and every stroke; edges follow their cards anyway. */
export function selectAll(store: CanvasStore): void {
  const doc = store.doc.peek();
  const [nodes, strokes] = [new Set(canvasNodeIndex(doc).keys()), new Set(canvasStrokeIndex(doc).keys())];
  store.select({ nodes, edges: new Set(), strokes });
}

function patchesOf<Item>(index: ReadonlyMap<string, Item>, ids: ReadonlySet<string>, patchOf?: PatchOf<Item>) {
  const patches = new Map<string, CanvasPatch<Item>>();
  for (const id of ids) {
    const item = index.get(id);
    const patch = item && patchOf?.(item);
    if (patch) patches.set(id, patch);
  }
  return patches;
}

/** The document with the selected records patched; the very same one when none is given a patch. */
export function patchSelection(doc: CanvasFile, picked: CanvasSelection, patch: SelectionPatch): CanvasFile {
  const withNodes = patchNodes(doc, patchesOf(canvasNodeIndex(doc), picked.nodes, patch.nodes));
  const withEdges = patchEdges(withNodes, patchesOf(canvasEdgeIndex(doc), picked.edges, patch.edges));
  return patchStrokes(withEdges, patchesOf(canvasStrokeIndex(doc), picked.strokes, patch.strokes));
}

/** One undo step over what is selected now, also where it had these values already. */
export function editSelection(session: BoardSession, label: string, patch: SelectionPatch): void {
  editBoard(session, label, (doc) => patchSelection(doc, session.store.selection.peek(), patch));
}
