import type { MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { chartHtml } from './chartHtml';

export function chartMethods({ vault }: HostContext): MethodTable {
  return {
    chartHtml: (source: string, notePath = '') => chartHtml(vault, source, notePath),
  };
}
