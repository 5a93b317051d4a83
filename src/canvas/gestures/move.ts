/*
 * Turns a press on a card, group or stroke into a selection and, once the pointer has gone far
 * enough, into a move of all that is selected. The press settles the selection first, then records
 * where everything stands; each later move applies the whole offset since the press to those
 * recorded places, so rounding or snapping never builds up. All edits of a drag share one
 * coalescing key, which the end or cancel of the drag closes. A press that never became a drag may
 * still change the selection on release.
 */
import { batch } from '@preact/signals';
import { editBoard } from '../commands/editBoard';
import { duplicateSelection } from '../commands/selection';
import { patchNodes } from '../document/editCanvas';
import { canvasStrokeIndex, placedNode, placedNodes } from '../document/readCanvas';
import type { Point, Rect } from '../geometry/rects';
import { snapMove } from '../geometry/snapping';
import { shiftedPlaces, shiftStrokes, strokesMovingWith } from '../ink/editStrokes';
import { strokeBounds } from '../ink/strokes';
import type { BoardSession } from '../session';
import { selectionSize } from '../store/CanvasStore';
import { withGroupContents } from '../subBoard';
import {
  type BoardGesture,
  dragFrom,
  dragKey,
  finishGuidedDrag,
  type GestureInput,
  type GestureSession,
} from './gesture';
import { toggleSelect } from './select';

type Kind = 'nodes' | 'strokes';

/** Where what moves stood at the press, by id. */
type Starts = Readonly<Record<Kind, ReadonlyMap<string, Point>>>;

function startsOfSelection({ store }: BoardSession): Starts {
  const [doc, selection] = [store.doc.peek(), store.selection.peek()];
  // The contents of selected groups come along, and the strokes are worked out from this widened
  // list, not from the selected cards alone.
  const nodes = withGroupContents(placedNodes(doc), selection.nodes);
  return {
    nodes: new Map(nodes.map((node) => [node.id, node])),
    strokes: strokesMovingWith(doc, selection.strokes, nodes),
  };
}

/**
 * The copies are made at offset 0, so the places of the originals hold for them too and only the
 * ids change. Sharing the drag's key puts copying and moving into one undo step.
 */
function startsOfCopies(session: BoardSession, { nodes, strokes }: Starts, coalesce: string): Starts {
  const copies = duplicateSelection(session, 0, 0, coalesce);
  const renamed = (starts: Starts[Kind]) => new Map([...starts].map(([id, at]) => [copies.get(id) ?? id, at]));
  return { nodes: renamed(nodes), strokes: renamed(strokes) };
}

/** The pressed item, which is what snaps. */
function anchorOf({ store }: BoardSession, kind: Kind, id: string): Rect | undefined {
  if (kind === 'nodes') return placedNode(store.doc.peek(), id);
  const stroke = canvasStrokeIndex(store.doc.peek()).get(id);
  return stroke && strokeBounds(stroke);
}

/**
 * A tie goes to the vertical: (3, 3) becomes (0, 3), while (-5, 3) becomes (-5, 0).
 */
function alongOneAxis({ x, y }: Point): Point {
  return Math.abs(x) > Math.abs(y) ? { x, y: 0 } : { x: 0, y };
}

function startMoving(input: GestureInput, kind: Kind, id: string, wasSelected: boolean): GestureSession {
  const { session } = input;
  const { store } = session;
  const anchor = anchorOf(session, kind, id);
  const coalesce = dragKey('move');
  const drag = dragFrom(input, 'move');
  let starts = startsOfSelection(session);
  let wantsCopies = input.event.altKey;
  let applied = { dx: 0, dy: 0 };
  return {
    name: 'move',
    grabbing: true,
    move({ shiftKey }, screen, world) {
      if (!drag.follow(screen)) return;
      // Waits for the drag to start, so that a click with Alt copies nothing, and runs once, or
      // each move would add more copies.
      if (wantsCopies) starts = startsOfCopies(session, starts, coalesce);
      wantsCopies = false;
      const free = { x: world.x - input.world.x, y: world.y - input.world.y };
      const { x, y } = shiftKey ? alongOneAxis(free) : free;
      const { dx, dy, guides } = anchor
        ? snapMove(session, anchor, x, y, new Set(starts.nodes.keys()))
        : { dx: x, dy: y, guides: [] };
      batch(() => {
        session.guides.value = guides;
        // Snapping can hold the offset while the pointer travels. The guides are still updated
        // then, but the document isn't edited again.
        if (dx === applied.dx && dy === applied.dy) return;
        applied = { dx, dy };
        const places = shiftedPlaces(starts.nodes, dx, dy);
        editBoard(session, 'Move', (doc) => shiftStrokes(patchNodes(doc, places), starts.strokes, dx, dy), {
          coalesce,
        });
      });
    },
    end({ shiftKey }) {
      finishGuidedDrag(session);
      // An item that the press itself has just selected must not be toggled again here, as Shift
      // would take it straight back out.
      if (drag.hasStarted || !wasSelected) return;
      // Without Shift, a click on one of several selected items leaves that one alone selected.
      // This waits for the release because the press might have begun a drag of them all.
      if (shiftKey || selectionSize(store.selection.peek()) > 1) toggleSelect(session, kind, id, shiftKey);
    },
    cancel: () => finishGuidedDrag(session),
  };
}

/** A press on a card, group or stroke selects it, and a drag moves the selection: with Alt a copy, with Shift along one axis. */
export const move: BoardGesture = {
  name: 'move',
  start(input) {
    const { session, event, hit } = input;
    if (event.button !== 0 || hit.id === null || !['node', 'group', 'stroke'].includes(hit.kind)) return null;
    const kind = hit.kind === 'stroke' ? 'strokes' : 'nodes';
    const wasSelected = session.store.selection.peek()[kind].has(hit.id);
    // Has to come before `startMoving`, which reads the selection to learn what moves.
    if (!wasSelected) toggleSelect(session, kind, hit.id, event.shiftKey);
    return session.readOnly.peek() ? { name: 'select' } : startMoving(input, kind, hit.id, wasSelected);
  },
};
