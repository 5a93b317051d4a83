import { useCallback, useEffect, useMemo, useRef, useState } from 'preact/hooks';
import type { BaseResult, EvaluatedView } from '../bridge/records/bases';
import { taskHoldMs } from '../state/tasks/heldTasks';
import { effectiveViewKind } from './kinds/layouts';
import type { WriteCell } from './layoutProps';

/** A view as it was when a box in it was ticked. */
interface HeldView {
  readonly view: EvaluatedView;
  /** Of the base, at that time: a view that is set up anew shows that at once. */
  readonly settings: string;
}

const columnIds = ({ columns }: EvaluatedView) => columns.map(({ id }) => id).join('\n');

function withTick(view: EvaluatedView, note: string, key: string, ticked: boolean): EvaluatedView {
  const at = view.columns.findIndex(({ id }) => id === `note.${key}`);
  if (at < 0) return view;
  return {
    ...view,
    rows: view.rows.map((row) => (row.path === note ? { ...row, cells: row.cells.with(at, ticked) } : row)),
  };
}

/** The rows where they were, with what their notes hold now. */
function inPlace(held: EvaluatedView, now: EvaluatedView): EvaluatedView {
  if (columnIds(held) !== columnIds(now)) return now;
  const rows = new Map(now.rows.map((row) => [row.path, row]));
  return { ...held, columns: now.columns, rows: held.rows.map((row) => rows.get(row.path) ?? row) };
}

/**
 * The selected view, with its rows where they are until a while after the last tick: one that a filter or the order takes
 * away would let another move up, and whoever ticks one after the other, or taps twice, would hit that.
 */
export function useStillRows(result: BaseResult | null, active: number, onWrite: WriteCell) {
  const view = result?.views[0];
  const settings = JSON.stringify([result?.tabs[active], result?.file_filters]);
  const [held, setHeld] = useState<HeldView | null>(null);
  useEffect(() => {
    const timer = held && setTimeout(() => setHeld(null), taskHoldMs);
    return () => clearTimeout(timer ?? undefined);
  }, [held]);
  const still = held?.settings === settings ? held.view : null;
  const shown = useMemo(() => (view && still ? inPlace(still, view) : view), [view, still]);
  const latest = useRef({ shown, settings });
  latest.current = { shown, settings };
  const write = useCallback<WriteCell>(
    (note, key, value) => {
      const before = latest.current;
      if (!onWrite(note, key, value)) return false;
      // A card of a board goes to its new column at once.
      if (typeof value === 'boolean' && before.shown && effectiveViewKind(before.shown.kind).kind === 'table') {
        setHeld({ view: withTick(before.shown, note, key, value), settings: before.settings });
      }
      return true;
    },
    [onWrite],
  );
  return { view: shown, onWrite: write };
}
