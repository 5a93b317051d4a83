import { boardText } from '../../host/core/boards/boardText';
import type { CanvasEdgeRecord, CanvasFile, CanvasNodeRecord, InkStroke } from '../../src/bridge/records/boards';

/** A text card of 100 by 100 at the origin, unless the fields say otherwise. They may be anything, as in a file. */
export function card(id: string, fields: object = {}): CanvasNodeRecord {
  return { id, type: 'text', x: 0, y: 0, width: 100, height: 100, ...fields };
}

/** Its id is those of its two cards. */
export function edge(fromNode: string, toNode: string, fields: object = {}): CanvasEdgeRecord {
  return { id: `${fromNode}${toNode}`, fromNode, toNode, ...fields };
}

/** Three points, some twenty units to the right. */
export function stroke(id: string, fields: object = {}): InkStroke {
  return { id, tool: 'pen', color: '', size: 4, x: 0, y: 0, pen: true, points: 'AACAGgX/kAMAQA==', ...fields };
}

export function board(nodes: CanvasNodeRecord[], edges: CanvasEdgeRecord[] = [], ink?: InkStroke[]): CanvasFile {
  return ink ? { nodes, edges, orvu: { version: 1, ink } } : { nodes, edges };
}

/** In the layout of our host. */
export function boardFileText(doc: CanvasFile): string {
  return boardText(doc);
}

export function idsOf(items: readonly { readonly id: string }[]): string[] {
  return items.map(({ id }) => id);
}
