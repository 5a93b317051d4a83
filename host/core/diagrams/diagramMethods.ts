/*
 * Lets pages ask for a diagram's HTML and hand in its drawings; both go by the exact source, so
 * `diagramHtml` can show what `diagramPut` kept.
 */
import type { DiagramCalls } from '../../../src/bridge/records/rendering';
import type { Answers, Json, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { diagramHtml } from './diagramHtml';
import { cacheDrawing } from './drawingCache';

export function diagramMethods({ vault }: HostContext): MethodTable {
  return {
    diagramHtml: (source: string) => diagramHtml(vault, source),
    diagramPut: (source: string, light: Json, dark: Json, width: Json, height: Json) =>
      cacheDrawing(vault, source, { light, dark, width, height }),
  } satisfies Answers<DiagramCalls>;
}
