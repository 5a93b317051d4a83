import { noteNameOf } from '../../bridge/noteNames';
import type { BaseCell, BaseRow } from '../../bridge/records/bases';

/** Whether a cell holds several values. */
export function isListCell(value: BaseCell | undefined): value is readonly BaseCell[] {
  return Array.isArray(value);
}

/** The link in a cell; null for anything else, such as a record of the frontmatter. */
export function linkValueOf(value: BaseCell | undefined) {
  if (typeof value !== 'object' || value === null || isListCell(value)) return null;
  if (value.kind !== 'link' || typeof value.target !== 'string') return null;
  const text = (field: unknown) => (typeof field === 'string' ? field : null);
  return { target: value.target, resolved: text(value.resolved), display: text(value.display) };
}

/** A cell as people read it. */
export function cellText(value: BaseCell | undefined): string {
  if (value === null || value === undefined) return '';
  if (typeof value !== 'object') return String(value);
  if (isListCell(value)) return value.map(cellText).join(', ');
  const link = linkValueOf(value);
  return link ? (link.display ?? noteNameOf(link.target)) : JSON.stringify(value);
}

/** Whether a cell has nothing to show. 0 and false are something. */
export function isEmptyCell(value: BaseCell | undefined): boolean {
  return (
    value === null ||
    value === undefined ||
    value === '' ||
    (typeof value === 'object' && Object.keys(value).length === 0)
  );
}

/** What a row is called: the text of one of its cells, else its path. */
export function rowTitle({ cells, path }: BaseRow, column = 0): string {
  return cellText(cells[column]) || path;
}
