/*
 * Draws a view as a list, each row either on one line with separators or as a title with its other
 * values nested below. The tab's settings choose the markers and the form, and `WindowedGroups`
 * decides which rows are drawn.
 */
import { Fragment } from 'preact';
import type { BaseColumn, BaseRow } from '../../bridge/records/bases';
import { CellValue } from '../cells/CellValue';
import { isEmptyCell } from '../cells/cellText';
import { RowLink } from '../cells/RowLink';
import type { LayoutProps } from '../layoutProps';
import { WindowedGroups } from './WindowedGroups';

/** A view as lines of text. */
export function ListKind({ view, tab }: Pick<LayoutProps, 'view' | 'tab'>) {
  // A missing or unfamiliar setting counts as no markers.
  const markers = tab.markers === 'bullets' || tab.markers === 'numbers' ? tab.markers : 'none';
  // The number is set explicitly because rows scrolled out of sight are not in the list: the row
  // at position 42 must read 43 even if it is the first one drawn. Positions restart in each
  // group.
  const item = (row: BaseRow, _: number, position: number) => (
    <li key={row.path} value={markers === 'numbers' ? position + 1 : undefined}>
      {tab.indent_properties ? indentedRow(row, view.columns) : plainRow(row, tab.separator ?? ', ')}
    </li>
  );
  return (
    <WindowedGroups
      view={view}
      as={markers === 'numbers' ? 'ol' : 'ul'}
      class={`orvu-base-list mod-${markers}`}
      uneven={tab.indent_properties}
      item={item}
    />
  );
}

function plainRow({ path, cells }: BaseRow, separator: string) {
  // Empty cells go before separators are placed, so a, empty, c reads "a, c". With none left, the
  // path keeps the link from being blank.
  const values = cells.filter((cell) => !isEmptyCell(cell));
  return (
    <RowLink path={path}>
      {values.length === 0 && path}
      {values.map((value, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a value is known by its place alone
        <Fragment key={index}>
          {index > 0 && <span class="orvu-base-separator">{separator}</span>}
          <CellValue value={value} />
        </Fragment>
      ))}
    </RowLink>
  );
}

function indentedRow({ path, cells }: BaseRow, columns: readonly BaseColumn[]) {
  // Columns and cells pair up by index. Column 0 is left out because it is the link's text.
  const lines = columns.flatMap(({ id, display_name }, index) =>
    index === 0 || isEmptyCell(cells[index]) ? (
      []
    ) : (
      <li key={id}>
        {`${display_name}: `}
        <CellValue value={cells[index]} />
      </li>
    ),
  );
  return (
    <>
      <RowLink path={path}>{isEmptyCell(cells[0]) ? path : <CellValue value={cells[0]} />}</RowLink>
      {lines.length > 0 && <ul>{lines}</ul>}
    </>
  );
}
