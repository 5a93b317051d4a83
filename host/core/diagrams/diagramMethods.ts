import type { Ground } from '../areas';
import type { MethodTable } from '../host';
import { diagramHtml } from './diagramHtml';

export function diagramMethods({ vault }: Ground): MethodTable {
  return {
    diagramHtml: (source: string) => diagramHtml(vault, source),
  };
}
