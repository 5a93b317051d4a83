/*
 * Carries out the edits that create ink or trade it for something else: a card of a recognised
 * shape, a straight line, or a drawing file and back again. Each command checks its input,
 * prepares the new records and hands them to `editBoard` as one change, so that removing the old
 * item and adding its replacement belong together. The new items are selected only after that edit
 * has succeeded. State is read with `peek`, so calling a command subscribes to nothing.
 */
import type { CanvasFile, CanvasNodeRecord, InkStroke } from '../../bridge/records/boards';
import { vaultStore } from '../../bridge/vaultStore';
import { dateStamp } from '../../shared/dates/dateStamps';
import { baseName } from '../../shared/pathParts';
import { isText } from '../../shared/recordRules';
import { answerOrToast, toast, toastError } from '../../shared/toast/toast';
import { storeAttachmentBytes } from '../../state/files/attachments';
import { cardFile } from '../cards/cardFile';
import { editBoard, selectItems, selectNodes } from '../commands/editBoard';
import { addCanvasItems, appendStrokes, deleteCanvasItems, newCanvasId, patchStrokes } from '../document/editCanvas';
import { canvasIds, canvasStrokeIndex, placedNode, placedStrokes } from '../document/readCanvas';
import { centreOf, type Rect } from '../geometry/rects';
import type { BoardSession } from '../session';
import { drawingRect, type InkDrawingFile, readDrawingSvg, resolveStrokeColour, writeDrawingSvg } from './drawingFile';
import { makeStroke, scaleStroke } from './editStrokes';
import type { InkPoint } from './pointCodec';
import { type RecognisedShape, recogniseShape } from './recogniseShape';
import { absoluteStrokePoints, type InkStyle, inkStyle } from './strokes';

type NewCard = Omit<CanvasNodeRecord, 'id'>;

const smallestShapeCard = 20;
/**
 * Null stands for a plain card, which needs no shape attribute.
 */
const cardShapes = { rect: null, diamond: 'diamond', ellipse: 'circle' } as const;

/** Adds a stroke through world points as one step. */
export function addStroke(session: BoardSession, label: string, points: readonly InkPoint[], style: InkStyle): boolean {
  // The id is chosen from the document that the edit receives, so it can't clash with what is on
  // the board at that moment.
  return editBoard(session, label, (doc) =>
    appendStrokes(doc, [makeStroke(newCanvasId(canvasIds(doc)), points, style)]),
  );
}

function replaceByCard(session: BoardSession, label: string, strokeIds: readonly string[], card: NewCard): boolean {
  // The id is made before the edit because the selection needs it afterwards. An empty list of
  // strokes simply adds the card.
  const id = newCanvasId(canvasIds(session.store.doc.peek()));
  const isDone = editBoard(session, label, (doc) =>
    addCanvasItems(deleteCanvasItems(doc, strokeIds), [{ id, ...card }]),
  );
  if (isDone) selectNodes(session, [id]);
  return isDone;
}

/**
 * Small shapes grow around their centre. A box 8 wide at x 100 has its centre at 104, so the card
 * becomes 20 wide and starts at 94.
 */
function shapeCardFor(kind: keyof typeof cardShapes, box: Rect, color: string): NewCard {
  const width = Math.max(smallestShapeCard, Math.round(box.width));
  const height = Math.max(smallestShapeCard, Math.round(box.height));
  const centre = centreOf(box);
  const shape = cardShapes[kind];
  return {
    type: 'text',
    text: '',
    x: centre.x - width / 2,
    y: centre.y - height / 2,
    width,
    height,
    ...(color === '' ? null : { color }),
    ...(shape === null ? null : { styleAttributes: { shape } }),
  };
}

/** Makes a straight stroke or a card of that shape, in place of the stroke `strokeId` if there is one. */
export function applyRecognisedShape(
  session: BoardSession,
  shape: RecognisedShape,
  points: readonly InkPoint[],
  style: InkStyle,
  strokeId: string | null,
): boolean {
  if (shape.kind !== 'line') {
    const card = shapeCardFor(shape.kind, shape.rect, style.color);
    return strokeId === null
      ? replaceByCard(session, 'Draw shape', [], card)
      : replaceByCard(session, 'Snap to shape', [strokeId], card);
  }
  // The end points come from the stroke as drawn, not from the recognised shape. A single point
  // would appear twice.
  const ends = [...points.slice(0, 1), ...points.slice(-1)];
  if (strokeId === null) return addStroke(session, 'Draw line', ends, style);
  // Encoded points are relative to the stroke's own x and y, so all three are patched together.
  // Tool, colour and size are left out of the patch.
  const { x, y, points: straight } = makeStroke(strokeId, ends, style);
  const patches = new Map([[strokeId, { x, y, points: straight }]]);
  return editBoard(session, 'Straighten stroke', (doc) => patchStrokes(doc, patches));
}

/** Turns a stroke into the line or shape that it looks like. */
export function snapStrokeToShape(session: BoardSession, id: string): boolean {
  const stroke = canvasStrokeIndex(session.store.doc.peek()).get(id);
  // A missing stroke or a read-only board ends quietly; the message below is kept for strokes that
  // resemble no shape.
  if (!stroke || session.readOnly.peek()) return false;
  const [points, style] = [absoluteStrokePoints(stroke), inkStyle(stroke)];
  const shape = recogniseShape(points, style.size);
  if (shape) return applyRecognisedShape(session, shape, points, style, id);
  toastError('No line or shape recognised in that stroke');
  return false;
}

/** Saves strokes as a drawing among the attachments, and puts its card in their place. Answers the file's path. */
export function convertInkToImage(session: BoardSession, ids: Iterable<string>): string | null {
  const named = new Set(ids);
  // Filtering the document's list keeps its stacking order, whatever the order of the ids, and
  // ignores ids it doesn't hold.
  const strokes = placedStrokes(session.store.doc.peek()).filter(({ id }) => named.has(id));
  const rect = drawingRect(strokes);
  if (!rect || session.readOnly.peek()) return null;
  // The file is stored before the board changes, so a failed save leaves the ink in place.
  const file = answerOrToast('The drawing was not saved', () => {
    const svg = writeDrawingSvg(strokes, rect, ({ color }) => resolveStrokeColour(session, color));
    return storeAttachmentBytes(new TextEncoder().encode(svg), `Drawing ${dateStamp()}`, 'svg');
  });
  if (file === null) return null;
  const strokeIds = strokes.map(({ id }) => id);
  // The card takes the very rectangle that the drawing was written for, so unless it is resized
  // `editDrawing` finds a scale of 1.
  if (!replaceByCard(session, 'Convert to image', strokeIds, { type: 'file', file, ...rect })) return null;
  toast(`Drawing saved as ${baseName(file)}`);
  return file;
}

/** The strokes of a drawing as its card shows them, with ids that the board doesn't have. */
function strokesOnCard(drawing: InkDrawingFile, card: Rect, doc: CanvasFile): InkStroke[] {
  // A card 300 wide for a drawing 150 wide gives a factor of 2. A drawing that names no size
  // counts as unscaled.
  const sx = drawing.width > 0 ? card.width / drawing.width : 1;
  const sy = drawing.height > 0 ? card.height / drawing.height : 1;
  // Differences up to a thousandth are ignored, which spares the points from being decoded and
  // encoded again.
  const isStretched = Math.max(Math.abs(sx - 1), Math.abs(sy - 1)) > 0.001;
  const taken = canvasIds(doc);
  return drawing.strokes.map((stroke) => {
    const id = isText(stroke.id) && !taken.has(stroke.id) ? stroke.id : newCanvasId(taken);
    // Each id is added as it is given out, so two strokes in the file with the same id also end up
    // apart.
    taken.add(id);
    // Placing comes first, because scaling works in world units from the card's corner. On a card
    // at x 100, ink at 10 moves to 110, and a factor of 2 then takes it to 120.
    const placed = { ...stroke, id, x: card.x + stroke.x, y: card.y + stroke.y };
    return isStretched ? scaleStroke(placed, card, sx, sy) : placed;
  });
}

/** Turns the card of a drawing back into ink. The file stays. */
export function editDrawing(session: BoardSession, id: string): boolean {
  const { store, readOnly } = session;
  const card = placedNode(store.doc.peek(), id);
  if (!card || readOnly.peek()) return false;
  const file = cardFile(card);
  const svg = answerOrToast('The drawing could not be read', () => vaultStore().readText(file));
  if (svg === null) return false;
  const drawing = readDrawingSvg(svg);
  // A file without ink records and one whose list is empty get the same message, and the card
  // stays.
  if (!drawing || drawing.strokes.length === 0) {
    toast(`${baseName(file)} has no ink to edit`);
    return false;
  }
  const strokes = strokesOnCard(drawing, card, store.doc.peek());
  // Card and strokes change places in a single edit, so undoing can't leave both or neither.
  const isDone = editBoard(session, 'Edit drawing', (doc) => appendStrokes(deleteCanvasItems(doc, [id]), strokes));
  if (isDone) selectItems(session, { strokes: strokes.map((stroke) => stroke.id) });
  return isDone;
}
