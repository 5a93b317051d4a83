import type { BaseCell, BaseColumn, BaseRow } from '../../bridge/records/bases';
import { CellValue, numericFlag } from '../cells/CellValue';
import { isEmptyCell, rowTitle } from '../cells/cellText';
import { RowLink } from '../cells/RowLink';
import type { LayoutProps } from '../layoutProps';
import { CardCover } from './covers';
import { viewKnobs } from './viewKnobs';
import { WindowedGroups } from './WindowedGroups';

interface CardFieldsProps {
  readonly columns: readonly BaseColumn[];
  readonly cells: readonly BaseCell[];
  /** The column that names the card. */
  readonly title: number;
}

/** A line of name and value for each cell that has something to show. */
function CardFields({ columns, cells, title }: CardFieldsProps) {
  return columns.map(
    ({ id, display_name }, index) =>
      index !== title &&
      !isEmptyCell(cells[index]) && (
        <span key={id} class="orvu-base-card-field">
          <span>{display_name}</span>
          <span data-orvu-numeric={numericFlag(cells[index])}>
            <CellValue value={cells[index]} />
          </span>
        </span>
      ),
  );
}

/** What stands below a card's cover. */
export function CardText({ row, columns, title }: Omit<CardFieldsProps, 'cells'> & { readonly row: BaseRow }) {
  return (
    <span class="orvu-base-card-text">
      <span class="orvu-base-card-title" dir="auto">
        {rowTitle(row, title)}
      </span>
      <CardFields columns={columns} cells={row.cells} title={title} />
    </span>
  );
}

/** A view as cards with a cover, a title and the other values. */
export function CardsKind({ view, tab }: Pick<LayoutProps, 'view' | 'tab'>) {
  const card = (row: BaseRow, index: number) => (
    <div key={row.path} class="orvu-base-slot">
      <RowLink path={row.path} class="orvu-card orvu-base-card">
        <CardCover image={view.images[index]} contain={view.image_contain} />
        <CardText row={row} columns={view.columns} title={0} />
      </RowLink>
    </div>
  );
  return <WindowedGroups view={view} as="div" class="orvu-base-grid" style={viewKnobs(tab)} uneven item={card} />;
}
