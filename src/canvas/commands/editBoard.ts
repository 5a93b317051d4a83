import type { CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { placedNodes } from '../document/readCanvas';
import type { BoardSession } from '../session';
import type { ApplyOptions, CanvasSelection } from '../store/CanvasStore';

/** One undo step, unless this view of the board is read-only, which its store can't know. False when nothing changed. */
export function editBoard(
  { readOnly, store }: BoardSession,
  label: string,
  change: (doc: CanvasFile) => CanvasFile,
  options?: ApplyOptions,
): boolean {
  return !readOnly.peek() && store.apply(label, change, options);
}

/** Selects these and nothing else. */
export function selectItems(
  { store }: BoardSession,
  { nodes, edges, strokes }: { readonly [Kind in keyof CanvasSelection]?: Iterable<string> },
): void {
  store.select({ nodes: new Set(nodes), edges: new Set(edges), strokes: new Set(strokes) });
}

export function selectNodes(session: BoardSession, nodes: readonly string[]): void {
  selectItems(session, { nodes });
}

/** In the order of the file. Untracked. */
export function selectedNodes({ store }: BoardSession): CanvasNodeRecord[] {
  const { nodes } = store.selection.peek();
  return placedNodes(store.doc.peek()).filter(({ id }) => nodes.has(id));
}
