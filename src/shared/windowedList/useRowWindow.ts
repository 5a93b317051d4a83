import { useLayoutEffect, useState } from 'preact/hooks';
import { RowWindow } from './RowWindow';

/**
 * Renders only the rows of a long list that are in view. Takes the number of items in each group and whether several
 * may stand side by side; gives the slice of each group to render, and the reference for an element that holds all.
 *
 * - Each group's element carries `data-orvu-win` with its index. In it stand, in this order: what isn't an item, marked
 *   `data-orvu-win-lead`; a spacer of `padTop` pixels, marked `data-orvu-win-pad`; the items of the slice; a spacer of
 *   `padBottom` pixels, marked likewise. Spacers of 0 are left out, and in a grid they span all columns.
 * - All items have one height.
 * - The list doesn't scroll itself; something around it does.
 */
export function useRowWindow(counts: readonly number[], grid: boolean) {
  const [, setChanges] = useState(0);
  const [rows] = useState(() => new RowWindow(() => setChanges((changes) => changes + 1)));
  const slices = rows.slicesOf(counts, grid);
  useLayoutEffect(rows.rendered);
  return { root: rows.attach, slices };
}
