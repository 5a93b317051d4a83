import type { BoardOp, BoardOpsResult, CanvasFile } from '../../bridge/records/boards';
import { vaultStore } from '../../bridge/vaultStore';
import { isFiniteNumber, isText, texts } from '../../shared/recordRules';
import { pluralize } from '../../shared/text/countTexts';
import { answerOrToast, toast } from '../../shared/toast/toast';
import { editBoard, selectedNodes, selectNodes } from '../commands/editBoard';
import { parseCanvasText } from '../document/canvasText';
import { canvasNodeIndex } from '../document/readCanvas';
import type { Point } from '../geometry/rects';
import type { BoardSession } from '../session';
import { mergeHostDocument } from './mergeHostDocument';

export type BoardOpsSummary = Required<Omit<BoardOpsResult, 'doc'>>;

export type Alignment = Extract<BoardOp, { op: 'align' }>['to'];
export type LayoutAlgorithm = Extract<BoardOp, { op: 'layout' }>['algo'];

function askHost(doc: CanvasFile, operations: readonly BoardOp[]): Required<BoardOpsResult> {
  const answer = vaultStore().canvasOps(JSON.stringify(doc), JSON.stringify(operations), null);
  if (!isText(answer?.doc)) throw new Error('canvasOps returned no document');
  return {
    doc: answer.doc,
    created: texts(answer.created, []),
    changed: texts(answer.changed, []),
    deleted: texts(answer.deleted, []),
    skipped: isFiniteNumber(answer.skipped) ? answer.skipped : 0,
  };
}

/**
 * Has the host change the board, as one undo step that includes `postStep`. Null when the board can't be edited, or after
 * a toast that says why it failed; the board is as it was then.
 */
export function runBoardOps(
  session: BoardSession,
  label: string,
  operations: readonly BoardOp[],
  postStep: (doc: CanvasFile, summary: BoardOpsSummary) => CanvasFile = (doc) => doc,
): BoardOpsSummary | null {
  if (operations.length === 0) return null;
  let result: BoardOpsSummary | null = null;
  const change = (before: CanvasFile) => {
    const { doc, ...summary } = askHost(before, operations);
    const touched = new Set([...summary.created, ...summary.changed]);
    const isSame = touched.size + summary.deleted.length === 0;
    const after = isSame ? before : postStep(mergeHostDocument(before, parseCanvasText(doc), touched), summary);
    result = summary;
    return after;
  };
  const hasChanged = editBoard(
    session,
    label,
    (before) => answerOrToast(`${label} failed`, () => change(before)) ?? before,
  );
  if (hasChanged) session.store.pruneSelection(session.store.doc.peek());
  return result;
}

function selectedIds(session: BoardSession): string[] {
  return selectedNodes(session).map(({ id }) => id);
}

function runAndSelectCreated(session: BoardSession, label: string, operation: BoardOp): BoardOpsSummary | null {
  const summary = runBoardOps(session, label, [operation]);
  const nodes = canvasNodeIndex(session.store.doc.peek());
  if (summary)
    selectNodes(
      session,
      summary.created.filter((id) => nodes.has(id)),
    );
  return summary;
}

/** The new group becomes the selection. */
export function groupSelection(session: BoardSession): BoardOpsSummary | null {
  const ids = selectedIds(session);
  return ids.length < 1 ? null : runAndSelectCreated(session, 'Group', { op: 'group', ids });
}

export function alignSelection(session: BoardSession, to: Alignment): BoardOpsSummary | null {
  const ids = selectedIds(session);
  return ids.length < 2 ? null : runBoardOps(session, 'Align', [{ op: 'align', ids, to }]);
}

export function distributeSelection(session: BoardSession, axis: 'x' | 'y'): BoardOpsSummary | null {
  const ids = selectedIds(session);
  return ids.length < 3 ? null : runBoardOps(session, 'Distribute', [{ op: 'distribute', ids, axis }]);
}

/** Has the host tidy the selected cards; with fewer than two, the whole board. */
export function tidySelection(session: BoardSession): BoardOpsSummary | null {
  const ids = selectedIds(session);
  return runBoardOps(session, 'Tidy up', [{ op: 'tidy', ...(ids.length > 1 && { ids }) }]);
}

/** Has the host lay out the selected cards; with fewer than two, the whole board. A single one is the root of a tree. */
export function layoutSelection(session: BoardSession, algo: LayoutAlgorithm): BoardOpsSummary | null {
  const ids = selectedIds(session);
  const scope = ids.length > 1 ? { ids } : algo === 'tree' && { root: ids[0] };
  return runBoardOps(session, 'Auto layout', [{ op: 'layout', algo, ...scope }]);
}

/** Makes cards and edges of a flowchart, and selects the cards. */
export function insertMermaid(session: BoardSession, source: string, at?: Point | null): BoardOpsSummary | null {
  const place = at && { x: Math.round(at.x), y: Math.round(at.y) };
  const summary = runAndSelectCreated(session, 'Insert Mermaid', { op: 'from_mermaid', source, ...place });
  if (summary && summary.skipped > 0) toast(`Mermaid: skipped ${pluralize(summary.skipped, 'unsupported line')}`);
  return summary;
}
