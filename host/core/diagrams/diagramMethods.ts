import type { Json, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { diagramHtml } from './diagramHtml';
import { keepDrawing } from './keptDrawings';

export function diagramMethods({ vault }: HostContext): MethodTable {
  return {
    diagramHtml: (source: string) => diagramHtml(vault, source),
    diagramPut: (source: string, light: Json, dark: Json, width: Json, height: Json) =>
      keepDrawing(vault, source, { light, dark, width, height }),
  };
}
