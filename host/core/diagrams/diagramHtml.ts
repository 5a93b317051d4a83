import { escapeHtml } from '../escapeHtml';
import type { Vault } from '../vault';

/** The drawing that is kept for exactly this source as an `orvu-diagram` element, or its source, "unrendered". */
export function diagramHtml(_vault: Vault, source: string): string {
  return (
    '<orvu-diagram class="orvu-diagram" data-state="unrendered"><details class="orvu-diagram-src" open>' +
    `<summary>Diagram source</summary><pre>${escapeHtml(source)}</pre></details></orvu-diagram>`
  );
}
