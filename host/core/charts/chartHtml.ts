import { escapeHtml } from '../escapeHtml';
import type { Vault } from '../vault';

/**
 * The chart that a source describes, as an `orvu-chart` element with its data. A file it names lies beside the note; for
 * a base, which has no note, `notePath` is "". What can't be drawn comes back with a sentence that says why.
 */
export function chartHtml(_vault: Vault, source: string, _notePath: string): string {
  return failedChart('Charts are not drawn yet.', source);
}

function failedChart(reason: string, source: string): string {
  return `<div class="orvu-chart orvu-chart-failed"><p>${escapeHtml(reason)}</p><pre>${escapeHtml(source)}</pre></div>`;
}
