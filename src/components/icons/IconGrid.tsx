/*
 * Draws a long list of icons as a grid, but only the cells near the view, with padding above and
 * below for the rest. The row window says which slice to draw and how many cells fit in a row.
 * That number goes back to the owner through `columns`, and also tells which row to scroll to when
 * the cursor moves.
 */
import type { RefObject } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { Icon } from '../../shared/icons/Icon';
import { scrollToRow } from '../../shared/windowedList/scrollToRow';
import { useRowWindow } from '../../shared/windowedList/useRowWindow';
import { GridPadRow } from '../../shared/windowedList/WindowPad';
import type { IconChoice } from './iconChoices';

interface IconCellProps {
  readonly value: string;
  readonly label: string;
  readonly selected: boolean;
  /**
   * Left out where no keys move through the cells, as in the row of recent icons.
   */
  readonly hasCursor?: boolean;
  readonly onPick: (value: string) => void;
}

/**
 * The cursor is a mark on the cell, not the focus, so typing can go on in the search field.
 */
export function IconCell({ value, label, selected, hasCursor, onPick }: IconCellProps) {
  return (
    <button
      type="button"
      class={selected ? 'orvu-icon-cell is-selected' : 'orvu-icon-cell'}
      data-orvu-cursor={hasCursor ? 'true' : undefined}
      title={label}
      aria-label={label}
      onClick={() => onPick(value)}
    >
      <Icon name={value} size={20} />
    </button>
  );
}

interface IconGridProps {
  readonly choices: readonly IconChoice[];
  readonly selected: string | null;
  /** The index of the choice that the keys are on. It is kept in view. */
  readonly cursor: number;
  /** Is told how many cells stand in a row. */
  readonly columns: RefObject<number>;
  readonly onPick: (value: string) => void;
}

/** Thousands of icons, of which those in view are drawn. */
export function IconGrid({ choices, selected, cursor, columns, onPick }: IconGridProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const { root, slices } = useRowWindow([choices.length], true);
  // Without a slice nothing is drawn, and a row counts as one cell. `first` also turns a position
  // in the slice back into an index of `choices`, which is what the cursor is compared with.
  const { first = 0, count = 0, padTop = 0, padBottom = 0, perRow = 1 } = slices[0] ?? {};
  // Set during the render, so the effect below already divides by the new number.
  columns.current = perRow;
  useLayoutEffect(() => {
    // The row follows from the index: cursor 17 with 8 cells in a row is row 2, counted from 0. An
    // empty list has no row to show.
    if (scroller.current && choices.length > 0)
      revealRow(scroller.current, Math.floor(cursor / (columns.current ?? 1)));
  }, [cursor, choices, columns]);

  return (
    <div ref={scroller} class="orvu-icon-scroll">
      <div ref={root}>
        <div class="orvu-icon-grid" data-orvu-win={0}>
          <GridPadRow height={padTop} />
          {choices.slice(first, first + count).map(({ value, label }, index) => (
            <IconCell
              key={value}
              value={value}
              label={label}
              selected={value === selected}
              hasCursor={first + index === cursor}
              onPick={onPick}
            />
          ))}
          <GridPadRow height={padBottom} />
        </div>
      </div>
    </div>
  );
}

function revealRow(scroller: HTMLElement, row: number): void {
  // The first drawn cell stands for all, since the target row itself may not be drawn yet. With no
  // cell drawn the height is 0.
  const height = scroller.querySelector<HTMLElement>('.orvu-icon-cell')?.offsetHeight ?? 0;
  scrollToRow(scroller, row, height);
}
