/*
 * Turns an eraser drag into a series of small edits. The press, the moves and the release each
 * sweep from the last position to the new one, and test points on that way against the strokes
 * within reach at that moment. Strokes that are hit are deleted or cut, and a sweep that hits
 * nothing gives back the same document. The edits share one coalesce key until the gesture
 * finishes.
 */
import type { CanvasFile, InkStroke } from '../../bridge/records/boards';
import { editBoard } from '../commands/editBoard';
import { deleteCanvasItems, newCanvasId, setInkStrokes } from '../document/editCanvas';
import { canvasIds, inkStrokesOf } from '../document/readCanvas';
import { inflateRect, type Point, rectsOverlap } from '../geometry/rects';
import { resamplePoints, splitStrokeAt } from '../ink/editStrokes';
import { isPenEraser } from '../ink/penMode';
import { hitStroke, reachableItems } from '../ink/strokeHits';
import { strokeBounds } from '../ink/strokes';
import { type BoardGesture, dragKey, type GestureInput, type GestureSession, isEditingPress } from './gesture';

/** In screen pixels. */
const eraserRadius = 8;

/** Where the eraser has passed, and what it can reach. */
interface Sweep {
  readonly samples: readonly Point[];
  readonly radius: number;
  readonly strokes: readonly InkStroke[];
}

function eraseWholeStrokes(doc: CanvasFile, { samples, radius, strokes }: Sweep): CanvasFile {
  const hit = strokes.filter((stroke) => samples.some((sample) => hitStroke(stroke, sample, radius)));
  return hit.length === 0
    ? doc
    : deleteCanvasItems(
        doc,
        hit.map(({ id }) => id),
      );
}

function eraseSplitStrokes(doc: CanvasFile, { samples, radius, strokes }: Sweep): CanvasFile {
  let taken: Set<string> | undefined;
  const newId = () => {
    taken ??= canvasIds(doc);
    return newCanvasId(taken);
  };
  const split = (piece: InkStroke, at: Point) => {
    // The extra 1 lets in a point at exactly the radius, since rectangles that only touch don't
    // overlap.
    const isNear = rectsOverlap(inflateRect(strokeBounds(piece), radius + 1), { ...at, width: 0, height: 0 });
    return (isNear ? splitStrokeAt(piece, at, radius, newId) : null) ?? [piece];
  };
  const left = new Map<InkStroke, InkStroke[]>();
  for (const stroke of strokes) {
    // Each sample cuts the pieces that earlier ones left, so one sweep can split a stroke several
    // times.
    const pieces = samples.reduce((so, at) => so.flatMap((piece) => split(piece, at)), [stroke]);
    // An untouched stroke comes through as the same object. An empty list counts as a change too,
    // and removes the stroke below.
    if (pieces[0] !== stroke) left.set(stroke, pieces);
  }
  return left.size === 0
    ? doc
    : setInkStrokes(
        doc,
        inkStrokesOf(doc).flatMap((stroke) => left.get(stroke) ?? [stroke]),
      );
}

function startErasing({ session, event, screen, world }: GestureInput): GestureSession {
  const { store, scene, camera } = session;
  // In world units and fixed at the press: at zoom 2 it is 4.
  const radius = eraserRadius / camera.view.peek().zoom;
  const coalesce = dragKey('erase');
  let last = world;
  const sweepTo = ({ altKey }: PointerEvent, _screen: Point, to: Point) => {
    const samples = resamplePoints(
      [
        [last.x, last.y, 0],
        [to.x, to.y, 0],
      ],
      radius / 2,
    ).map(([x, y]) => ({ x, y }));
    const sweep = { samples, radius, strokes: reachableItems(store.doc.peek(), scene.collapse.peek()).strokes };
    last = to;
    // Alt is read from each event, so it can change the mode halfway through a drag.
    editBoard(session, 'Erase', (doc) => (altKey ? eraseSplitStrokes : eraseWholeStrokes)(doc, sweep), { coalesce });
  };
  // Cancelling runs this too, without taking back what is already erased.
  const finish = () => {
    store.endCoalesce();
    store.pruneSelection(store.doc.peek());
  };
  session.gesture.value = 'erase';
  sweepTo(event, screen, world);
  return {
    name: 'erase',
    move: sweepTo,
    end(...release) {
      sweepTo(...release);
      finish();
    },
    cancel: finish,
  };
}

/** The eraser tool takes whole strokes; with Alt only what it passes over. */
export const erase: BoardGesture = {
  name: 'erase',
  start(input) {
    const { tool, held } = input.session;
    return isEditingPress(input) && !held.space && tool.peek() === 'eraser' ? startErasing(input) : null;
  },
};

/** The blunt end of a pen erases whatever the tool is. */
export const penEraser: BoardGesture = {
  name: 'pen-eraser',
  // Space doesn't stop this one, unlike the eraser tool, and read-only boards are ruled out here.
  start: (input) => (isPenEraser(input.event) && !input.session.readOnly.peek() ? startErasing(input) : null),
};
