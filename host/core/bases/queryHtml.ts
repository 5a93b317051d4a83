import type { QueryResult } from '../../../src/bridge/records/bases';
import { escapeHtml } from '../escapeHtml';
import type { Bases } from './Bases';
import { textOf } from './cellValues';

const mostRows = 50;

/** The first rows of a base or table fence in a rendered note. Null when it doesn't run: its source is shown then. */
export function queryHtml(bases: Bases, source: string, notePath: string): string | null {
  try {
    return tableHtml(bases.query(source, notePath));
  } catch {
    return null;
  }
}

function tableHtml({ columns, rows }: QueryResult): string {
  const row = (tag: string, texts: readonly string[]) => {
    return `<tr>${texts.map((text) => `<${tag}>${escapeHtml(text)}</${tag}>`).join('')}</tr>`;
  };
  const body = rows.slice(0, mostRows).map(({ cells }) => row('td', cells.map(textOf)));
  return `<table class="orvu-table"><thead>${row('th', columns)}</thead><tbody>${body.join('')}</tbody></table>`;
}
