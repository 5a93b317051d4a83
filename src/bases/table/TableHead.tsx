import { Icon } from '../../shared/icons/Icon';
import { moveItem } from '../../shared/moveItem';
import { useDragReorder } from '../../shared/useDragReorder';
import type { ColumnKinds } from '../cells/CellValue';
import { columnIcon } from '../columns/columnIcon';
import type { LayoutProps } from '../layoutProps';
import { openContextMenu } from '../moveEntries';
import { columnMenu } from './columnMenu';
import { columnSizes, type useColumnWidths } from './columnWidths';
import { ResizeGrip } from './ResizeGrip';

type TableHeadProps = LayoutProps & ReturnType<typeof useColumnWidths> & { readonly kinds: ColumnKinds };

/** The names of the columns. Where the base can be edited, they are moved, resized and sorted from here. */
export function TableHead({ view, tab, schema, onView, onColumn, headRow, widths, kinds, setDragged }: TableHeadProps) {
  const order = tab.order ?? view.columns.map(({ id }) => id);
  const drag = useDragReorder((from, to) => {
    if (from !== to) onView?.([['order', moveItem(order, from, to)]]);
  });
  const editing = (id: string) => {
    const place = order.indexOf(id);
    if (!onView) return {};
    return {
      ...(place >= 0 && { ...drag.source(place, id), ...drag.target(place) }),
      // A popover that closes gives the focus back here, and that writes the heading typed in it.
      tabIndex: -1,
      'data-drop': drag.over === place ? 'before' : undefined,
      onContextMenu(event: MouseEvent & { readonly currentTarget: HTMLElement }) {
        const head = event.currentTarget;
        openContextMenu(event, columnMenu(id, order, tab, onView, onColumn && (() => onColumn(head, id))));
      },
    };
  };
  return (
    <thead>
      <tr ref={headRow}>
        {view.columns.map(({ id, display_name }, index) => (
          <th
            key={id}
            scope="col"
            data-orvu-id={id}
            data-orvu-numeric={kinds.get(id) === 'number' ? '' : undefined}
            title={id}
            {...editing(id)}
          >
            <Icon name={columnIcon(id, schema)} size={12} />
            {display_name}
            {onView && (
              <ResizeGrip
                name={display_name}
                width={widths[index] ?? null}
                onDrag={(width) => setDragged(width === null ? null : { index, width })}
                onSize={(width) => onView([['columnSize', columnSizes(tab, id, width)]])}
              />
            )}
          </th>
        ))}
      </tr>
    </thead>
  );
}
