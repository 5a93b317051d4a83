import { type ReadonlySignal, signal } from '@preact/signals';
import { errorText } from '../../bridge/hostErrors';
import { hostHtml } from '../../bridge/hostHtml';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultTree } from '../../bridge/vaultTree';
import { BoundedCache } from '../../shared/boundedCache';
import { type CleanHtml, cleanHtml } from '../../shared/html/cleanHtml';

const cardTextCacheLimit = 2000;
const cardTextCache = new BoundedCache<string, CleanHtml>(cardTextCacheLimit);
const revision = signal(0);
let isWatching = false;

/** Goes up when whatever a card shows of the vault may have changed. */
export const cardTextRevision: ReadonlySignal<number> = revision;

/** Has all cards drawn again. Also when no text is cached: notes and portals on cards follow the same revision. */
export function clearCardTextCache(): void {
  cardTextCache.clear();
  revision.value = revision.peek() + 1;
}

/** From the first call on, every change of the vault clears the cache. */
export function watchCardSources(): void {
  if (isWatching) return;
  isWatching = true;
  onVaultChanges(clearCardTextCache);
  const firstTree = vaultTree.peek();
  vaultTree.subscribe((tree) => {
    if (tree !== firstTree) clearCardTextCache();
  });
}

/** What stands on a card in place of what can't be shown. */
export function cardProblemHtml(message: string): CleanHtml {
  const paragraph = document.createElement('p');
  paragraph.className = 'orvu-props-diag';
  paragraph.textContent = message;
  return cleanHtml(paragraph.outerHTML);
}

function askHost(text: string, boardPath: string): CleanHtml {
  try {
    return hostHtml(vaultStore().renderText(text, boardPath));
  } catch (error) {
    return cardProblemHtml(errorText(error));
  }
}

/** The Markdown of a text card as HTML. Never fails, and asks the host once until the vault changes. */
export function renderCardText(text: string, boardPath: string): CleanHtml {
  watchCardSources();
  const key = `${boardPath}\0${text}`;
  const known = cardTextCache.get(key);
  if (known !== undefined) return known;
  const html = askHost(text, boardPath);
  cardTextCache.set(key, html);
  return html;
}
