/*
 * Runs a list of operations on one board and returns its new text along with the ids they touched.
 * A single draft passes through them, so a later operation sees what earlier ones added, moved or
 * removed. Any failure throws before `result` is reached, and the half-changed draft is dropped.
 * Operations are found by name in one table, which joins the short ones written here with those of
 * other modules.
 */
import type { BoardOp, BoardOpsResult } from '../../../../src/bridge/records/boards';
import { failure } from '../../failures';
import { boxAround, clearOf, endOf, holds, lengthOf, middleOf } from '../boxes';
import { addFlowchart } from './addFlowchart';
import { align, cardGap, distribute, type Operation, tidy } from './arrange';
import { BoardDraft } from './BoardDraft';
import { layOut } from './layOut';

const groupMargin = 20;

const defaultSizes = { text: [260, 60], file: [400, 400], link: [400, 240], group: [400, 300] } as const;

/** Centred beside a card, and moved on sideways until it covers no other. It may lie in that card's groups. */
function addNode(draft: BoardDraft, { id, kind, text, file, width, height, near }: Operation<'add_node'>): void {
  const { dir, gap = cardGap } = near;
  const beside = draft.card(near.id);
  const size = { width: width ?? defaultSizes[kind][0], height: height ?? defaultSizes[kind][1] };
  const [along, across] = dir === 'left' || dir === 'right' ? (['x', 'y'] as const) : (['y', 'x'] as const);
  const isAfter = dir === 'right' || dir === 'down';
  const place = { x: 0, y: 0, ...size };
  // Beside a card at x 0 that is 400 wide, with a gap of 40, a card 260 wide goes to x 440 on the
  // right, or to x -300 on the left.
  place[along] = isAfter ? endOf(beside, along) + gap : beside[along] - gap - lengthOf(size, along);
  place[across] = middleOf(beside, across) - lengthOf(size, across) / 2;
  // Groups that don't hold the whole neighbour still count as obstacles.
  const obstacles = draft.cards.filter((card) => card.type !== 'group' || !holds(card, beside));
  // Other kinds get an undefined text, which JSON leaves out.
  const content = { text: kind === 'text' ? (text ?? '') : undefined, file };
  draft.addCard({ id, type: kind, ...content, ...clearOf(place, obstacles, across, gap) });
}

function connect(draft: BoardDraft, { from, to, from_side: fromSide, to_side: toSide }: Operation<'connect'>): void {
  // Looking both cards up makes an unknown id fail here, rather than leave an edge that ends at
  // nothing.
  draft.addEdge({ fromNode: draft.card(from).id, fromSide, toNode: draft.card(to).id, toSide });
}

function group(draft: BoardDraft, { ids }: Operation<'group'>): void {
  if (ids.length === 0) throw failure('there is nothing to group');
  const { x, y, width, height } = boxAround(ids.map((id) => draft.card(id)));
  // Cards that cover 400 by 300 from the origin get a group of 440 by 340 at -20, -20.
  const place = {
    x: x - groupMargin,
    y: y - groupMargin,
    width: width + 2 * groupMargin,
    height: height + 2 * groupMargin,
  };
  draft.addCard({ id: draft.freshId(), type: 'group', ...place });
}

function ungroup(draft: BoardDraft, { id }: Operation<'ungroup'>): void {
  if (draft.card(id).type !== 'group') throw failure(`${id} is no group`);
  // Cards inside belong to a group only by where they lie, so they stay. Edges that end at the
  // group itself go with it.
  draft.removeCard(id);
}

const operations: { readonly [Name in BoardOp['op']]: (draft: BoardDraft, operation: Operation<Name>) => void } = {
  add_node: addNode,
  connect,
  group,
  ungroup,
  align,
  distribute,
  tidy,
  layout: layOut,
  from_mermaid: addFlowchart,
};

function apply<Name extends BoardOp['op']>(draft: BoardDraft, name: Name, operation: Operation<Name>): void {
  // A plain lookup would also find what every object inherits, such as `toString`, and call it as
  // an operation.
  if (!Object.hasOwn(operations, name)) throw failure(`there is no operation ${name}`);
  operations[name](draft, operation);
}

/** In order, and all or none. */
export function applyOperations(json: string, list: readonly BoardOp[]): BoardOpsResult {
  const draft = new BoardDraft(json);
  for (const operation of list) apply(draft, operation.op, operation);
  return draft.result();
}
