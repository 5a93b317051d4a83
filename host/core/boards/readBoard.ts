import type { CanvasEdgeRecord, CanvasNodeRecord, InkStroke } from '../../../src/bridge/records/boards';
import { isFiniteNumber, isOneOf, isPlainObject, isText } from '../../../src/shared/recordRules';
import { failure } from '../failures';

/** What can be drawn of a board. Only ids, types and places are checked: any other field may hold anything. */
export interface DrawableBoard {
  readonly cards: readonly CanvasNodeRecord[];
  readonly edges: readonly CanvasEdgeRecord[];
  readonly strokes: readonly InkStroke[];
}

/** Fails for a text that is no JSON object. */
export function parseBoard(json: string): Record<string, unknown> {
  const board: unknown = JSON.parse(json);
  if (!isPlainObject(board)) throw failure('a board is a JSON object');
  return board;
}

export function readBoard(json: string): DrawableBoard {
  return drawableOf(parseBoard(json));
}

/** The records are those of the board, not copies. */
export function drawableOf(board: Record<string, unknown>): DrawableBoard {
  return {
    cards: itemsOf(board.nodes, isCard),
    edges: itemsOf(board.edges, isEdge),
    strokes: itemsOf(isPlainObject(board.orvu) ? board.orvu.ink : null, isStroke),
  };
}

function itemsOf<Item>(list: unknown, isItem: (item: unknown) => item is Item): Item[] {
  return Array.isArray(list) ? list.filter(isItem) : [];
}

function isCard(item: unknown): item is CanvasNodeRecord {
  return (
    isPlainObject(item) &&
    isText(item.id) &&
    isOneOf(['text', 'file', 'link', 'group'], item.type) &&
    [item.x, item.y, item.width, item.height].every(isFiniteNumber)
  );
}

function isEdge(item: unknown): item is CanvasEdgeRecord {
  return isPlainObject(item) && [item.id, item.fromNode, item.toNode].every(isText);
}

function isStroke(item: unknown): item is InkStroke {
  return isPlainObject(item) && isText(item.points) && [item.x, item.y].every(isFiniteNumber);
}
