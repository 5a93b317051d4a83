import type { EvaluatedView } from '../../bridge/records/bases';
import { pluralize } from '../../shared/text/countTexts';
import { csvField } from '../../shared/text/csv';
import { cellText } from '../cells/cellText';
import { displayGroups } from '../kinds/displayGroups';

/** The headings, then the texts of each row in the order in which the view shows them. */
function resultMatrix(view: EvaluatedView): string[][] {
  const rows = displayGroups(view).flatMap((group) => group.rows.flatMap((index) => view.rows[index] ?? []));
  return [view.columns.map(({ display_name }) => display_name), ...rows.map(({ cells }) => cells.map(cellText))];
}

/** The rows of a view as tab-separated text, for pasting into a spreadsheet. */
export function resultsTsv(view: EvaluatedView): string {
  return resultMatrix(view)
    .map((line) => line.map((text) => text.replace(/[\t\r\n]+/g, ' ')).join('\t'))
    .join('\n');
}

/** The rows of a view as CSV, after RFC 4180. */
export function resultsCsv(view: EvaluatedView): string {
  return resultMatrix(view)
    .map((line) => `${line.map(csvField).join(',')}\r\n`)
    .join('');
}

/** "1 result", or "12 of 40 results" when not all that match are shown. */
export function resultCountText(shown: number, total: number): string {
  return shown === total ? pluralize(total, 'result') : `${shown} of ${total} results`;
}
