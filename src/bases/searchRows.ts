import type { EvaluatedView } from '../bridge/records/bases';
import { searchKey } from '../shared/text/searchKey';
import { cellText } from './cells/cellText';

/** The view with only the rows that show the query in some cell. It has no summaries, and keeps its total. */
export function searchRows(view: EvaluatedView, query: string | null): EvaluatedView {
  const wanted = searchKey(query?.trim() ?? '');
  if (!wanted) return view;
  const newIndices = new Map<number, number>();
  view.rows.forEach(({ cells }, index) => {
    if (cells.some((cell) => searchKey(cellText(cell)).includes(wanted))) newIndices.set(index, newIndices.size);
  });
  const isKept = (_: unknown, index: number) => newIndices.has(index);
  const groups = view.groups.map(({ key, row_indices, summaries }) => {
    const kept = row_indices.flatMap((index) => newIndices.get(index) ?? []);
    return { key, row_indices: kept, count: kept.length, summaries: summaries.map(() => null) };
  });
  return {
    ...view,
    columns: view.columns.map((column) => ({ ...column, summary: null })),
    rows: view.rows.filter(isKept),
    images: view.images.filter(isKept),
    dates: view.dates.filter(isKept),
    groups: groups.filter(({ count }) => count > 0),
  };
}
