/*
 * Offers charts as a host call on the host's own vault; a missing note path is passed on as empty.
 */
import type { ChartCalls } from '../../../src/bridge/records/rendering';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { chartHtml } from './chartHtml';

export function chartMethods({ vault }: HostContext): MethodTable {
  return {
    chartHtml: (source: string, notePath = '') => chartHtml(vault, source, notePath),
  } satisfies Answers<ChartCalls>;
}
