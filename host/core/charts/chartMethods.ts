import type { Ground } from '../areas';
import type { MethodTable } from '../host';
import { chartHtml } from './chartHtml';

export function chartMethods({ vault }: Ground): MethodTable {
  return {
    chartHtml: (source: string, notePath = '') => chartHtml(vault, source, notePath),
  };
}
