import type { CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { isText } from '../../shared/recordRules';
import { toast } from '../../shared/toast/toast';
import { openUrl } from '../../state/openUrl';
import { openFileCard } from '../cardLinks';
import { deleteCanvasItems, patchNodes, patchStrokes } from '../document/editCanvas';
import { canvasEdgeIndex, canvasIds, canvasNodeIndex, placedNodes, placedStrokes } from '../document/readCanvas';
import type { Point } from '../geometry/rects';
import { runBoardOps } from '../host/runBoardOps';
import type { BoardSession } from '../session';
import type { ApplyOptions } from '../store/CanvasStore';
import { appendSubBoard, cloneSubBoard, type SubBoard, selectedSubBoard, withGroupContents } from '../subBoard';
import { editBoard, selectedNodes, selectItems, selectNodes } from './editBoard';

/** Moves the selection with what its groups hold. A run of nudges is one undo step. */
export function nudgeSelection(session: BoardSession, dx: number, dy: number): void {
  const selection = session.store.selection.peek();
  const moved = (items: readonly (Point & { readonly id: string })[]) =>
    new Map(items.map(({ id, x, y }) => [id, { x: x + dx, y: y + dy }]));
  const nudge = (doc: CanvasFile) => {
    const nodes = withGroupContents(placedNodes(doc), selection.nodes);
    const strokes = placedStrokes(doc).filter(({ id }) => selection.strokes.has(id));
    return patchStrokes(patchNodes(doc, moved(nodes)), moved(strokes));
  };
  editBoard(session, 'Nudge', nudge, { coalesce: 'nudge' });
}

/** Adds a shifted copy of some records and selects it. Answers the new id of each old one; none when refused. */
export function insertCopy(
  session: BoardSession,
  label: string,
  sub: SubBoard,
  offset: Point,
  options?: ApplyOptions,
): ReadonlyMap<string, string> {
  const copy = cloneSubBoard(sub, offset.x, offset.y, canvasIds(session.store.doc.peek()));
  if (!editBoard(session, label, (doc) => appendSubBoard(doc, copy), options)) return new Map();
  selectItems(session, { nodes: copy.nodes.map(({ id }) => id), strokes: copy.strokes.map(({ id }) => id) });
  return copy.ids;
}

/** With `coalesce` it is one undo step with the drag that follows under that key. */
export function duplicateSelection(
  session: BoardSession,
  dx = 20,
  dy = 20,
  coalesce?: string,
): ReadonlyMap<string, string> {
  const sub = selectedSubBoard(session.store.doc.peek(), session.store.selection.peek());
  return sub ? insertCopy(session, 'Duplicate', sub, { x: dx, y: dy }, { coalesce }) : new Map();
}

/** Deletes what is selected. What a deleted group held stays. */
export function deleteSelection(session: BoardSession): void {
  const { nodes, edges, strokes } = session.store.selection.peek();
  const ids = [...nodes, ...edges, ...strokes];
  if (editBoard(session, 'Delete', (doc) => deleteCanvasItems(doc, ids))) session.store.clearSelection();
}

export function ungroupSelection(session: BoardSession): void {
  const groups = selectedNodes(session).filter(({ type }) => type === 'group');
  if (groups.length === 0) toast('Select a group to ungroup');
  else
    runBoardOps(
      session,
      'Ungroup',
      groups.map(({ id }) => ({ op: 'ungroup', id })),
    );
}

function editCard(session: BoardSession, { id, type, x, y }: CanvasNodeRecord): void {
  selectNodes(session, [id]);
  if (type === 'group') session.labelEdit.value = { kind: 'group', id };
  else if (type === 'link') session.prompt.value = { kind: 'url', at: { x, y }, id };
  else if (type === 'text') {
    session.labelEdit.value = null;
    session.editing.value = id;
  }
}

/** What a double tap does: opens a card's file, or edits its text, its address or the label of a group or an edge. */
export function openOrEditItem(session: BoardSession, id: string): void {
  const doc = session.store.doc.peek();
  const node = canvasNodeIndex(doc).get(id);
  if (node?.type === 'file') openFileCard(node);
  else if (session.readOnly.peek()) {
    if (node?.type === 'link' && isText(node.url)) openUrl(node.url);
  } else if (node) editCard(session, node);
  else if (canvasEdgeIndex(doc).has(id)) {
    selectItems(session, { edges: [id] });
    session.labelEdit.value = { kind: 'edge', id };
  }
}
