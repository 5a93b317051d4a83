/*
 * Turns the links of a file card's note into connected cards on the same board. The direction
 * picks a row of a table, whose lookup yields vault paths; what the board already shows is struck
 * out, and each path left becomes one add and one connect operation. A layout operation closes the
 * batch, which goes to `runBoardOps` in a single call, and the new cards are selected only if that
 * answers with success.
 */
import { backlinksOf, noteMeta } from '../../bridge/indexLookups';
import type { BoardOp } from '../../bridge/records/boards';
import { answerOrToast, toast } from '../../shared/toast/toast';
import { resolveLinkTarget } from '../../state/vault/linkTargets';
import { cardFile } from '../cards/cardFile';
import { newCanvasId } from '../document/editCanvas';
import { canvasIds, placedNode, placedNodes } from '../document/readCanvas';
import { runBoardOps } from '../host/runBoardOps';
import type { BoardSession } from '../session';
import { selectNodes } from './editBoard';

const pulls = {
  out: {
    label: 'Pull outgoing links',
    nothing: 'No outgoing links to add',
    dir: 'right',
    // A target that resolves to nothing becomes an empty array, which `flatMap` drops; a note
    // without metadata gives an empty list.
    linked: (note: string) =>
      noteMeta(note)?.links.flatMap(({ target }) => resolveLinkTarget(target, note) ?? []) ?? [],
  },
  in: {
    label: 'Pull backlinks',
    nothing: 'No backlinks to add',
    dir: 'left',
    linked: (note: string) => backlinksOf(note).map(({ from }) => from),
  },
} as const;

/** Adds a connected card for each file that a card's note links to, or is linked from, unless the board shows it. */
export function pullLinks(session: BoardSession, cardId: string, direction: 'out' | 'in'): void {
  const doc = session.store.doc.peek();
  const card = placedNode(doc, cardId);
  if (session.readOnly.peek() || card?.type !== 'file') return;
  const { label, nothing, dir, linked } = pulls[direction];
  // The set merges repeats, so a note that links to one file three times gets one card for it.
  const paths = answerOrToast(`${label} failed`, () => new Set<string | undefined>(linked(cardFile(card))));
  if (!paths) return;
  // The board's own file may be among the links, and it gets no card on itself.
  paths.delete(session.path);
  for (const node of placedNodes(doc)) if (node.type === 'file') paths.delete(cardFile(node));
  if (paths.size === 0) {
    toast(nothing);
    return;
  }

  const taken = canvasIds(doc);
  const ids: string[] = [];
  const operations = [...paths].flatMap((file): BoardOp[] => {
    const id = newCanvasId(taken);
    ids.push(id);
    // The edge runs the way the link does, so a backlink's new card is the source.
    const ends = direction === 'out' ? { from: cardId, to: id } : { from: id, to: cardId };
    return [
      { op: 'add_node', id, kind: 'file', file, near: { id: cardId, dir } },
      { op: 'connect', ...ends },
    ];
  });
  // Comes last because it names cards that the operations before it create.
  operations.push({ op: 'layout', algo: 'tree', root: cardId, ids });
  if (runBoardOps(session, label, operations)) selectNodes(session, ids);
}
