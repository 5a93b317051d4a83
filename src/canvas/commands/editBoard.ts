import type { CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { patchNodes } from '../document/editCanvas';
import { placedNodes } from '../document/readCanvas';
import type { CollapseIndex } from '../scene/collapsedGroups';
import type { BoardSession } from '../session';
import type { ApplyOptions, CanvasSelection } from '../store/CanvasStore';

/** One undo step, unless this view of the board is read-only, which its store can't know. False when nothing changed. */
export function editBoard(
  session: BoardSession,
  label: string,
  change: (doc: CanvasFile) => CanvasFile,
  options?: ApplyOptions,
): boolean {
  const { readOnly, scene, store, gesture } = session;
  const hidden = scene.collapse.peek();
  if (readOnly.peek() || !store.apply(label, change, options)) return false;
  // What is being dragged may only pass over a group.
  if (gesture.peek() === null) openCoveringGroups(session, hidden);
  return true;
}

/**
 * The place of a collapsed group looks free, but hides what is put there. So a group that hides more than before is opened,
 * as a part of the latest step.
 */
export function openCoveringGroups({ scene, store }: BoardSession, before: CollapseIndex): void {
  const { nodes, strokes, counts } = scene.collapse.peek();
  const isNew = (hidden: ReadonlySet<string>, known: ReadonlySet<string>) => [...hidden].some((id) => !known.has(id));
  if (!isNew(nodes, before.nodes) && !isNew(strokes, before.strokes)) return;
  const covering = [...counts].filter(([id, count]) => count > (before.counts.get(id) ?? Infinity));
  store.amend((doc) => patchNodes(doc, new Map(covering.map(([id]) => [id, { collapsed: undefined }]))));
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

/** The selected cards, in the order of the file. Untracked. */
export function selectedNodes({ store }: BoardSession): CanvasNodeRecord[] {
  const { nodes } = store.selection.peek();
  return placedNodes(store.doc.peek()).filter(({ id }) => nodes.has(id));
}
