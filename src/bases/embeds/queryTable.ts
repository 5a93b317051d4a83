import { errorText } from '../../bridge/hostErrors';
import type { QueryResult } from '../../bridge/records/bases';
import { vaultRevision } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { widgetClass } from '../../editor/preview/previewClasses';
import type { EmbedView } from '../../editor/widgets/embedViews';
import { BoundedCache } from '../../shared/boundedCache';
import { resultCountText } from '../bar/resultTexts';
import { cellText } from '../cells/cellText';
import { embedHead, viewPart } from './embedHead';

type QueryAnswer = { readonly ok: QueryResult } | { readonly failed: string };

const answers = new BoundedCache<string, QueryAnswer>(32);
let filledAt = 0;

/** Forgets all answers. */
function clearQueryCache(): void {
  answers.clear();
  filledAt = vaultRevision.peek();
}

/** The rows of a query, or of the ".table" file at a path. The host is asked once until the vault changes. */
function queryResultFor(query: string): QueryAnswer {
  if (filledAt !== vaultRevision.peek()) clearQueryCache();
  const answer = answers.get(query) ?? ask(query);
  answers.set(query, answer);
  return answer;
}

function ask(query: string): QueryAnswer {
  try {
    return { ok: vaultStore().query(query) };
  } catch (error) {
    return { failed: errorText(error) };
  }
}

function resultTable({ columns, rows }: QueryResult): HTMLTableElement {
  const table = document.createElement('table');
  table.className = 'orvu-table';
  table.createTHead().append(tableRow('th', columns));
  const body = table.createTBody();
  for (const { path, cells } of rows) body.appendChild(tableRow('td', cells.map(cellText))).dataset.path = path;
  return table;
}

function tableRow(tag: 'th' | 'td', texts: readonly string[]): HTMLTableRowElement {
  const row = document.createElement('tr');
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
    const count = 'ok' in answer ? resultCountText(answer.ok.rows.length, answer.ok.total) : '';
    element.append(
      embedHead('table', path === null ? 'table' : `table · ${path}`, path, count),
      'ok' in answer
        ? viewPart('div', widgetClass.viewBody, resultTable(answer.ok))
        : viewPart('div', widgetClass.viewNote, `view failed: ${answer.failed}`),
    );
    return () => {};
  },
};
