import type { CanvasEdgeRecord } from '../bridge/records/boards';
import type { CanvasPatch } from './document/editCanvas';

export type ArrowEndKey = 'fromEnd' | 'toEnd';
export type ArrowEnd = 'none' | 'arrow';

const defaultEnds = { fromEnd: 'none', toEnd: 'arrow' } as const;

export function arrowEndOf(edge: CanvasEdgeRecord, key: ArrowEndKey): ArrowEnd {
  const end = edge[key];
  return end === 'none' || end === 'arrow' ? end : defaultEnds[key];
}

/** The default of an end is not stored. */
export function setArrowEnd(key: ArrowEndKey, end: ArrowEnd): CanvasPatch<CanvasEdgeRecord> {
  return { [key]: end === defaultEnds[key] ? undefined : end };
}

/** The format panel's flip: the arrowheads move to the other cards. */
export function flipEdges(edge: CanvasEdgeRecord): CanvasPatch<CanvasEdgeRecord> {
  return {
    fromNode: edge.toNode,
    toNode: edge.fromNode,
    fromSide: edge.toSide,
    toSide: edge.fromSide,
    fromFloating: edge.toFloating,
    toFloating: edge.fromFloating,
  };
}

/** The menu's flip: only the stored direction turns, and the arrowheads stay at their cards. */
export function flipEdgeKeepingArrows(edge: CanvasEdgeRecord): CanvasPatch<CanvasEdgeRecord> {
  return {
    ...flipEdges(edge),
    ...setArrowEnd('fromEnd', arrowEndOf(edge, 'toEnd')),
    ...setArrowEnd('toEnd', arrowEndOf(edge, 'fromEnd')),
  };
}
