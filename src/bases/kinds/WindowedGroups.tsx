import type { ComponentChildren, CSSProperties } from 'preact';
import { useMemo } from 'preact/hooks';
import type { BaseRow, EvaluatedView } from '../../bridge/records/bases';
import { useRowWindow } from '../../shared/windowedList/useRowWindow';
import { GridPadRow } from '../../shared/windowedList/WindowPad';
import { isEmptyCell } from '../cells/cellText';
import { displayGroups } from './displayGroups';
import { GroupHeading } from './GroupHeading';

interface WindowedGroupsProps {
  readonly view: EvaluatedView;
  /** The element of each group: a `div` is a grid. */
  readonly as: 'div' | 'ul' | 'ol';
  readonly class: string;
  readonly style?: CSSProperties;
  /** Its items are as high as what they hold. */
  readonly uneven?: boolean;
  /** Draws a row, given its index in the view and its position in the group. */
  readonly item: (row: BaseRow, index: number, position: number) => ComponentChildren;
}

/** Windowing needs rows of one height. So many uneven items are drawn whole; more get the room of the highest each. */
const mostUnevenItems = 100;

/** The most values that any row shows behind its title. */
function mostFields({ rows }: EvaluatedView): number {
  return rows.reduce(
    (most, { cells }) => Math.max(most, cells.filter((cell, at) => at > 0 && !isEmptyCell(cell)).length),
    0,
  );
}

/** The groups of a view under their headings, each with the rows that are in sight. */
export function WindowedGroups({
  view,
  as: List,
  class: className,
  style = {},
  uneven = false,
  item,
}: WindowedGroupsProps) {
  const groups = useMemo(() => displayGroups(view), [view]);
  const isWhole = uneven && view.rows.length <= mostUnevenItems;
  const sizeHints = useMemo(
    () => (uneven && !isWhole ? { '--fields': mostFields(view), '--covers': view.images.some(Boolean) ? 1 : 0 } : null),
    [view, uneven, isWhole],
  );
  const { root, slices } = useRowWindow(
    groups.map(({ rows }) => rows.length),
    List === 'div',
  );
  return (
    <div ref={isWhole ? null : root} class="orvu-base-groups" style={{ ...style, ...sizeHints }}>
      {groups.map(({ label, count, rows }, index) => {
        const {
          first = 0,
          count: shown = rows.length,
          padTop = 0,
          padBottom = 0,
        } = isWhole ? {} : (slices[index] ?? {});
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: two groups may read the same
          <section key={index}>
            <GroupHeading label={label} count={count} />
            <List class={sizeHints ? `${className} is-even` : className} data-orvu-win={index}>
              <GridPadRow height={padTop} />
              {rows.slice(first, first + shown).map((at, offset) => {
                const row = view.rows[at];
                return row && item(row, at, first + offset);
              })}
              <GridPadRow height={padBottom} />
            </List>
          </section>
        );
      })}
    </div>
  );
}
