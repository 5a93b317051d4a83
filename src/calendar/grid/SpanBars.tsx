import { classNames } from '../../shared/classNames';
import { itemKey } from '../calendarItem';
import { EventChip } from './EventChip';
import type { spanLanes } from './gridLayout';
import { dayChipProps, type GridState, isCarried } from './gridState';

interface SpanBarsProps {
  readonly bars: ReturnType<typeof spanLanes>['bars'];
  readonly grid: GridState;
  /** The grid lines at which the first lane and the first day begin. */
  readonly row: number;
  readonly column: number;
}

/** Bars over days, as children of the CSS grid that holds the days. */
export function SpanBars({ bars, grid, row, column }: SpanBarsProps) {
  return (
    <>
      {bars.map(({ item, start, end, lane }) => (
        <EventChip
          key={itemKey(item)}
          {...dayChipProps(grid, item)}
          class={classNames('mod-bar', isCarried(grid, item) && 'is-carried')}
          style={{ gridRow: `${row + lane}`, gridColumn: `${column + start} / ${column + end + 1}` }}
        />
      ))}
    </>
  );
}
