import type { BaseCell, EvaluatedView } from '../../bridge/records/bases';
import { cellText } from '../cells/cellText';

/** Rows that stand under one heading. */
export interface DisplayGroup {
  /** Null for the one group of a view that isn't grouped. */
  readonly label: string | null;
  readonly key: BaseCell;
  readonly count: number;
  /** Indices into the view's rows. */
  readonly rows: readonly number[];
  /** One for each column, or none. */
  readonly summaries: readonly BaseCell[];
}

/** Heads the rows without a value. */
export const noneGroupLabel = 'None';

/** The groups of a view in their order; at least one. */
export function displayGroups({ groups, rows }: EvaluatedView): DisplayGroup[] {
  if (groups.length === 0)
    return [{ label: null, key: null, count: rows.length, rows: [...rows.keys()], summaries: [] }];
  return groups.map(({ key = null, count, row_indices, summaries }) => ({
    label: key === null ? noneGroupLabel : cellText(key),
    key,
    count,
    rows: row_indices,
    summaries,
  }));
}

/** Tells a group from the others of its view. */
export function groupId({ label }: DisplayGroup, index: number): string {
  return label ?? `all-${index}`;
}
