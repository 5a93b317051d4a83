/*
 * Draws the rows of a query as a plain table inside a note. Prefetching and drawing go through the
 * same memoized lookup, so the answer to a prefetched query can be reused when its table is drawn.
 * That lookup shares a bounded cache and the vault revision for which the cache was filled. A
 * failure arrives as a value and is drawn as a line of text in place of the table.
 */
import type { QueryResult } from '../../bridge/records/bases';
import { vaultRevision } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { widgetClass } from '../../editor/preview/previewClasses';
import type { EmbedView } from '../../editor/widgets/embedViews';
import { BoundedCache } from '../../shared/boundedCache';
import { newElement } from '../../shared/html/newElement';
import { memoize } from '../../shared/memoize';
import { type Outcome, resultOrFailure } from '../../shared/resultOrFailure';
import { resultCountText } from '../bar/resultTexts';
import { cellText } from '../cells/cellText';
import { embedHead } from './embedHead';

/**
 * Holds failures as well as rows, since a query that fails also gives an outcome.
 */
const answers = new BoundedCache<string, Outcome<QueryResult>>(32);
const ask = memoize((query: string) => resultOrFailure(() => vaultStore().query(query)), answers);
let filledAt = 0;

/** The rows of a query, or of the ".table" file at a path. The host is asked once until the vault changes. */
function queryResultFor(query: string): Outcome<QueryResult> {
  // Stale answers have to go before the lookup below, or it would return one of them. If the cache
  // was filled at revision 3 and the vault is at 4, it is emptied once; further calls at 4 keep
  // what they find. `peek` reads the revision without subscribing to it.
  if (filledAt !== vaultRevision.peek()) answers.clear();
  filledAt = vaultRevision.peek();
  return ask(query);
}

function resultTable({ columns, rows }: QueryResult): HTMLTableElement {
  const table = newElement('table', { className: 'orvu-table' });
  table.createTHead().append(tableRow('th', columns));
  const body = table.createTBody();
  for (const { path, cells } of rows) body.appendChild(tableRow('td', cells.map(cellText))).dataset.path = path;
  return table;
}

function tableRow(tag: 'th' | 'td', texts: readonly string[]): HTMLTableRowElement {
  const row = document.createElement('tr');
  // Set as text content, so markup in a value shows up as characters and isn't parsed.
  for (const text of texts) row.appendChild(document.createElement(tag)).textContent = text;
  return row;
}

/** Shows ".table" files and "table" fences. The editor opens the row that is pressed. */
export const queryTableView: EmbedView = {
  isLive: false,
  keepsEvent: () => false,
  prefetch: ({ path, text }) => void queryResultFor(path ?? text),
  draw(element, { path, text }) {
    const answer = queryResultFor(path ?? text);
    const count = 'result' in answer ? resultCountText(answer.result.rows.length, answer.result.total) : '';
    element.append(
      embedHead('table', path === null ? 'table' : `table · ${path}`, path, count),
      'result' in answer
        ? newElement('div', { className: widgetClass.viewBody }, resultTable(answer.result))
        : newElement('div', { className: widgetClass.viewNote }, `view failed: ${answer.failure}`),
    );
    return () => {};
  },
};
