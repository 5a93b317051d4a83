import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import type { BaseColumn, BaseViewConfig } from '../../bridge/records/bases';
import { preferences } from '../../state/settings/preferences';

const leastNaturalWidth = 80;

/** The widths of a view as it stores them, with one column's set or removed. Null when none is left. */
export function columnSizes(tab: BaseViewConfig, id: string, width: number | null): Record<string, number> | null {
  const sizes = new Map(tab.column_size);
  if (width === null) sizes.delete(id);
  else sizes.set(id, Math.round(width));
  return sizes.size > 0 ? Object.fromEntries(sizes) : null;
}

/**
 * The width of each column: as dragged, else as declared, else as it came out when the table was first laid out. Measured
 * widths stay, so that columns hold still while other rows scroll in.
 */
export function useColumnWidths(columns: readonly BaseColumn[]) {
  const headRow = useRef<HTMLTableRowElement>(null);
  const [dragged, setDragged] = useState<{ readonly index: number; readonly width: number } | null>(null);
  const [measured, setMeasured] = useState({ ids: '', widths: [] as number[] });
  const ids = JSON.stringify(columns.map(({ id }) => id));
  const natural = measured.ids === ids ? measured.widths : [];
  const needsMeasuring = measured.ids !== ids && columns.some(({ width }) => width === null);

  useLayoutEffect(() => {
    if (!needsMeasuring) return;
    // Once the rows in view are rendered, which Preact does in a microtask too, and before anything is painted.
    queueMicrotask(() => {
      // `offsetWidth` is rounded, and half a pixel too few would cut the longest text.
      const widths = [...(headRow.current?.cells ?? [])].map(({ offsetWidth }) => offsetWidth + 1);
      setMeasured({ ids, widths });
    });
  }, [ids, needsMeasuring]);

  const most = preferences.value.basesColumnMax;
  const widths = columns.map(({ width }, index) => {
    const found = natural[index];
    if (dragged?.index === index) return dragged.width;
    return width ?? (found === undefined ? null : Math.min(most, Math.max(leastNaturalWidth, found)));
  });
  return { headRow, widths, setDragged };
}
