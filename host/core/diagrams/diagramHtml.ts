/*
 * Turns a diagram's source into one element: both drawings if the cache has them for this source,
 * and the source itself in a disclosure either way. Source, kind and title are escaped; the
 * drawings go in as markup.
 */
import { escapeHtml } from '../escapeHtml';
import type { Vault } from '../vault';
import { diagramTitle, kindOfDiagram } from './diagramKind';
import { cachedDrawing, type Drawing, sourceHash } from './drawingCache';

/** The drawing that is kept for exactly this source as an `orvu-diagram` element, or its source, "unrendered". */
export function diagramHtml(vault: Vault, source: string): string {
  const drawing = cachedDrawing(vault, source);
  // Ties `aria-describedby` to the disclosure. It comes from the hash, so the same source gives
  // the same id each time.
  const id = `orvu-diagram-${sourceHash(source).slice(0, 8)}`;
  // Without a height there is no ratio to give, as the division would yield Infinity or NaN.
  const attributes = [
    `class="orvu-diagram" data-kind="${escapeHtml(kindOfDiagram(source))}"`,
    `data-state="${drawing ? 'ready' : 'unrendered'}"`,
    `role="img" aria-label="${escapeHtml(diagramTitle(source))}" aria-describedby="${id}"`,
    ...(drawing && drawing.height > 0 ? [`style="--orvu-diagram-ratio: ${ratioOf(drawing)}"`] : []),
  ];
  return `<orvu-diagram ${attributes.join(' ')}>${drawing ? views(drawing) : ''}${disclosure(source, id, !drawing)}</orvu-diagram>`;
}

function views({ light, dark }: Drawing): string {
  return (
    `<div class="orvu-diagram-view orvu-diagram-light">${light}</div>` +
    `<div class="orvu-diagram-view orvu-diagram-dark">${dark}</div>`
  );
}

/**
 * Stands open while there is no drawing, so that readers see something.
 */
function disclosure(source: string, id: string, isOpen: boolean): string {
  return (
    `<details class="orvu-diagram-src" id="${id}"${isOpen ? ' open' : ''}>` +
    `<summary>Diagram source</summary><pre>${escapeHtml(source)}</pre></details>`
  );
}

function ratioOf({ width, height }: Drawing): string {
  // Three decimals: 160 by 90 gives 1.778.
  return String(Math.round((width / height) * 1000) / 1000);
}
