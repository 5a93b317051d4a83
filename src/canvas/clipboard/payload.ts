import type { CanvasEdgeRecord, CanvasNodeRecord, InkStroke } from '../../bridge/records/boards';
import { parseJsonObject } from '../../shared/parseJson';
import { isFiniteNumber, isPlainObject, isText } from '../../shared/recordRules';
import { boundsOf, centreOf, type Point, type Rect } from '../geometry/rects';
import type { BoardSession } from '../session';
import { type SubBoard, selectedSubBoard } from '../subBoard';

/** What is copied of a board. A paste puts `center` on its point. */
export interface CanvasClipboard extends SubBoard {
  readonly center: Point | null;
}

export const boardClipboardType = 'application/x-orvu-canvas';

/** What a copy of the selection holds; null when no card and no stroke is selected. */
export function clipboardPayloadOf({ store }: BoardSession): CanvasClipboard | null {
  const sub = selectedSubBoard(store.doc.peek(), store.selection.peek());
  return sub && { ...sub, center: null };
}

/** The rectangle around the copied cards and the origins of the strokes. */
export function payloadBounds({ nodes, strokes }: SubBoard): Rect | null {
  return boundsOf([...nodes, ...strokes.map(({ x, y }) => ({ x, y, width: 0, height: 0 }))]);
}

/** A copy as text. `plain` is a JSON Canvas fragment for other programs; only `board` has the ink. */
export function serialiseClipboardPayload(payload: SubBoard): { readonly plain: string; readonly board: string } {
  const { nodes, edges, strokes } = payload;
  const bounds = payloadBounds(payload);
  const { x, y } = bounds ? centreOf(bounds) : { x: 0, y: 0 };
  const center = { x: Math.round(x), y: Math.round(y) };
  return { plain: JSON.stringify({ nodes, edges, center }), board: JSON.stringify({ nodes, edges, strokes, center }) };
}

/** A check for records that have these texts and numbers; their other fields may hold anything, as in a file. */
function having<Item>(texts: readonly string[], numbers: readonly string[]) {
  return (value: unknown): value is Item =>
    isPlainObject(value) &&
    texts.every((key) => isText(value[key])) &&
    numbers.every((key) => isFiniteNumber(value[key]));
}

const isNode = having<CanvasNodeRecord>(['id', 'type'], ['x', 'y', 'width', 'height']);
const isEdge = having<CanvasEdgeRecord>(['id', 'fromNode', 'toNode'], []);
const isStroke = having<InkStroke>(['id', 'points'], ['x', 'y']);
const isPoint = having<Point>([], ['x', 'y']);

/** Reads our own copies and any JSON Canvas text. Null for other texts, and for one with a broken card. */
export function parseClipboardPayload(text: string): CanvasClipboard | null {
  const value = parseJsonObject(text.trim());
  if (!value) return null;
  const { nodes, edges, center } = value;
  if (!Array.isArray(nodes) || !nodes.every(isNode)) return null;
  const strokes = Array.isArray(value.strokes) ? value.strokes.filter(isStroke) : [];
  if (nodes.length + strokes.length === 0) return null;
  return {
    nodes,
    edges: Array.isArray(edges) ? edges.filter(isEdge) : [],
    strokes,
    center: isPoint(center) ? { x: center.x, y: center.y } : null,
  };
}
