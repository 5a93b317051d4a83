import { type ReadonlySignal, signal } from '@preact/signals';
import { errorText, withoutKinds } from '../../bridge/hostErrors';
import { hostHtml } from '../../bridge/hostHtml';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { filePathSet, vaultFilePaths } from '../../bridge/vaultTree';
import { BoundedCache } from '../../shared/boundedCache';
import { firstCallOnly } from '../../shared/firstCallOnly';
import { type CleanHtml, cleanHtml } from '../../shared/html/cleanHtml';
import { newElement } from '../../shared/html/newElement';
import { lookupCanvasStore } from '../store/canvasStores';

const cardTextCacheLimit = 2000;
const cardTextCache = new BoundedCache<string, CleanHtml>(cardTextCacheLimit);
const revision = signal(0);
/** Whether a text in the cache stands for what the host couldn't answer. */
let hasFailed = false;

/** Goes up when whatever a card shows of the vault may have changed. */
export const cardTextRevision: ReadonlySignal<number> = revision;

/** Has all cards drawn again. Also when no text is cached: notes and portals on cards follow the same revision. */
function clearCardTextCache(): void {
  cardTextCache.clear();
  hasFailed = false;
  revision.value = revision.peek() + 1;
}

/**
 * From the first call on, changes of the vault's files clear the cache. An open board is no source: whatever shows it
 * follows its store, and each save of what is being written would have every card rendered anew. After a failure any
 * change counts: it tells that the host answers again.
 */
export const watchCardSources = firstCallOnly(() => {
  onVaultChanges((events) => {
    const isSource = (path: string) => filePathSet.peek().has(path) && !lookupCanvasStore(path);
    if (hasFailed || events.some(({ path }) => isSource(path))) clearCardTextCache();
  });
  const firstPaths = vaultFilePaths.peek();
  vaultFilePaths.subscribe((paths) => {
    if (paths !== firstPaths) clearCardTextCache();
  });
});

/** What stands on a card in place of what can't be shown. */
export function cardProblemHtml(message: string): CleanHtml {
  return cleanHtml(newElement('p', { className: 'orvu-props-diag' }, withoutKinds(message)).outerHTML);
}

function askHost(text: string, boardPath: string): CleanHtml {
  try {
    return hostHtml(vaultStore().renderText(text, boardPath), boardPath);
  } catch (error) {
    hasFailed = true;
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
