import { effect } from '@preact/signals';
import { imagePattern } from '../../bridge/fileKind';
import { hostHtml } from '../../bridge/hostHtml';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultTree } from '../../bridge/vaultTree';
import type { CleanHtml } from '../../shared/html/cleanHtml';
import { memoize } from '../../shared/memoize';

/** Notes as HTML, by path. Whoever writes a note takes it out. */
export const renderedHtmlCache = new Map<string, CleanHtml>();

const pageOfNote = /^<article class="orvu-note">(.*)<\/article>$/s;

/** A note as HTML, for places that show it without its page. Fails with the host's text. */
export const renderedNoteHtml = memoize((path: string): CleanHtml => {
  const rendered = vaultStore().render(path);
  return hostHtml(pageOfNote.exec(rendered)?.[1] ?? rendered, path);
}, renderedHtmlCache);

/** Called once by the start-up list. A new or moved file, or a picture, may be what any note shows; an edited note is only itself. */
export function startRenderedNotes(): void {
  onVaultChanges((events) => {
    for (const { path } of events) renderedHtmlCache.delete(path);
    if (events.some(({ path }) => imagePattern.test(path))) renderedHtmlCache.clear();
  });
  effect(() => {
    vaultTree.value;
    renderedHtmlCache.clear();
  });
}
