/*
 * Draws a grouped view as a board and lets cards and columns be moved. The groups are merged and
 * ordered into columns, and those whose key can be written become targets, which each column
 * receives so that its cards can be sent to the others. Moving a card writes the target's value
 * into the note through `onWrite`; moving a column stores the new order of labels through
 * `onView`. The two drags carry different data types, so that a column isn't mistaken for a card.
 */
import { useState } from 'preact/hooks';
import { noteMeta } from '../../bridge/indexLookups';
import { IconButton } from '../../shared/controls/IconButton';
import { columnCardsInSight, ListEnd, useGrowingCount } from '../../shared/growingList';
import { Icon } from '../../shared/icons/Icon';
import type { MenuEntry } from '../../shared/menu/menuState';
import { moveItem } from '../../shared/moveItem';
import { chipHue } from '../../shared/text/textHues';
import { toastError } from '../../shared/toast/toast';
import { useDragReorder } from '../../shared/useDragReorder';
import { withFallback } from '../../shared/withFallback';
import { propertyOptions, propertyType, readonlyProperties } from '../../state/vault/propertyTypes';
import { RowLink } from '../cells/RowLink';
import { fileLinkColumns } from '../columns/columnIds';
import { CardText } from '../kinds/CardsKind';
import { CardCover } from '../kinds/covers';
import { type DisplayGroup, displayGroups, groupId } from '../kinds/displayGroups';
import { ShowAllButton, useShowAllCaps } from '../kinds/showAll';
import { viewKnobs } from '../kinds/viewKnobs';
import type { LayoutProps } from '../layoutProps';
import { moveEntries, openContextMenu } from '../moveEntries';
import { boardColumns, boardGroupKey, isScalarKey } from './boardColumns';

/** What a dragged card carries its path as, and a dragged column its label. */
const baseRowDragType = 'application/x-orvu-base-row';
/**
 * Card drops check for the other type, so a column head dragged over a column's cards isn't
 * accepted as a card.
 */
const baseColumnDragType = 'application/x-orvu-base-column';

/** A column that takes cards, and what that writes into their notes. */
interface CardTarget {
  /**
   * Column finds its own target by comparing this object by identity, so it must be the one that
   * is also drawn.
   */
  readonly column: DisplayGroup;
  readonly key: string;
  /**
   * Null is the value of the "None" column.
   */
  readonly value: string | number | boolean | null;
}

/** A view as a column for each group. Moving a card sets the property that the view is grouped by. */
export function BoardKind(props: LayoutProps) {
  const { view, tab, schema, onView } = props;
  // Undefined for a view that isn't grouped. The lookups below then get an empty property name,
  // and cards can't be moved.
  const groupedBy = tab.group_by?.property;
  const options = propertyOptions(groupedBy ?? '', schema, view.rows);
  const type = propertyType(groupedBy ?? '', schema);
  // Options add columns that no note fills yet, and the type decides whether the label of such a
  // column is written as text or as a literal such as a number.
  const columns = boardColumns(displayGroups(view), tab.column_order, options, tab.hide_empty_columns, type);
  // Null turns off moving cards for the whole board, as for a plugin layout, a read-only property,
  // or one that holds dates or several values.
  const key = boardGroupKey(tab, readonlyProperties(schema), schema);
  // The column of an ungrouped view has no label, and a key that is an object can't be written, so
  // neither becomes a target. Such a column is still drawn, but takes no drops and offers no new
  // note.
  const targets = columns.flatMap((column): CardTarget[] =>
    key !== null && column.label !== null && isScalarKey(column.key) ? [{ column, key, value: column.key }] : [],
  );
  // The property need not be among the shown columns; its id then serves as the name.
  const groupName = view.columns.find(({ id }) => id === groupedBy)?.display_name ?? groupedBy;
  const headTitle =
    groupedBy && key === null ? `Grouped by ${groupName}, which can't be set by moving a card` : undefined;

  // Reordering is separate from moving cards: columns grouped by a read-only property can still be
  // arranged.
  const canOrder = onView !== undefined && groupedBy !== undefined && tab.kind.kind !== 'plugin';
  const labels = columns.map(({ label }) => label ?? '');
  // Stores the labels of all drawn columns, not just the moved one. `before` is the gap to insert
  // at, counted while the moved column is still in place.
  const moveColumn = (from: number, before: number) => onView?.([['columnOrder', moveItem(labels, from, before)]]);
  const order = useDragReorder((from, to) => {
    // The drag reports a final index, which is turned into a gap: from 0 to 2 means before 3, as
    // the column's own place still counts, while from 2 to 0 means before 0.
    if (from !== to) moveColumn(from, to > from ? to + 1 : to);
  });
  const columnMenu = (index: number): MenuEntry[] => [
    ...moveEntries('columns', index, columns.length, moveColumn),
    'sep',
    {
      label: 'Reset order',
      icon: 'rotate-ccw',
      disabled: !tab.column_order,
      // Without a stored order the columns come as the groups do, then unused options, with "None"
      // last.
      run: () => onView?.([['columnOrder', null]]),
    },
  ];

  return (
    <div class="orvu-board orvu-base-board" style={viewKnobs(tab)}>
      {columns.map((column, index) => (
        <section
          key={groupId(column, index)}
          class="orvu-board-col"
          aria-label={column.label ?? 'All'}
          data-drop={order.sideOf(index)}
          {...order.target(index)}
          onContextMenu={canOrder ? (event) => openContextMenu(event, columnMenu(index)) : undefined}
        >
          <Column
            {...props}
            {...{ column, targets }}
            inSight={columnCardsInSight(index)}
            canMove={key !== null}
            head={{ title: headTitle, ...(canOrder && order.source(index, column.label ?? '', baseColumnDragType)) }}
          />
        </section>
      ))}
    </div>
  );
}

interface ColumnProps extends LayoutProps {
  readonly column: DisplayGroup;
  readonly targets: readonly CardTarget[];
  /**
   * Whether cards can be dragged out and get a menu. Taking cards in depends on the column having
   * a target.
   */
  readonly canMove: boolean;
  /** How many of its cards are in sight as the board opens. */
  readonly inSight: number;
  /** Attributes of its head. */
  readonly head: { readonly title: string | undefined };
}

/** One value in place of several would lose the others. */
function holdsSeveral(path: string, key: string): boolean {
  // Reads the note itself, since the property may not be among the view's cells. If the lookup
  // fails, the note counts as not holding several values and the move goes ahead.
  const value = withFallback(() => noteMeta(path), null)?.frontmatter[key];
  // An empty list or object has nothing to lose, so it may be replaced.
  return (value?.t === 'list' || value?.t === 'object') && value.v.length > 0;
}

function Column({ view, column, targets, canMove, inSight, head, onWrite, onNew }: ColumnProps) {
  // Caps are kept by column name, so showing all cards of one column leaves the others capped.
  const { capOf, showAll } = useShowAllCaps();
  const [isOver, setOver] = useState(false);
  const { label, count, rows } = column;
  const name = label ?? 'All';
  const { count: drawn, grow } = useGrowingCount(inSight);
  // Two limits apply. This cap bounds the rows on offer, and `drawn` bounds how many of them are
  // rendered, growing as the end of the list comes near. With 300 rows and a cap of 200, scrolling
  // draws up to 200, and only then does the button for the rest appear.
  const shown = rows.slice(0, capOf(name));
  // Undefined when this column can't be written; dropping and adding notes both hang on it.
  const own = targets.find((target) => target.column === column);
  // The first column that links to the file serves as the card's title. findIndex gives -1 when
  // there is none, which is raised to 0, the first column.
  const title = Math.max(
    0,
    view.columns.findIndex(({ id }) => fileLinkColumns.has(id)),
  );

  // Both the menu and a drop end here, so neither can overwrite a list with a single value.
  const move = (path: string, { key, value }: CardTarget) => {
    if (holdsSeveral(path, key)) toastError(`${path} has several values in ${key}, so its card can't be moved`);
    else onWrite(path, key, value);
  };
  // The menu offers the same moves as dragging. The column that the card is in is left out, and
  // with no other target the entry is disabled.
  const cardMenu = (path: string): MenuEntry[] => {
    const items = targets
      .filter((target) => target !== own)
      .map((target) => ({ label: target.column.label ?? '', run: () => move(path, target) }));
    return [{ label: 'Move to', icon: 'move-right', disabled: items.length === 0, items }];
  };
  const dropping = own && {
    onDragOver(event: DragEvent) {
      // Browsers reveal only the types during a drag, not the data, so the path can't be read
      // before the drop.
      if (!event.dataTransfer?.types.includes(baseRowDragType)) return;
      // An element refuses drops unless dragover is cancelled.
      event.preventDefault();
      setOver(true);
    },
    // This also fires when the pointer passes onto a child; the next dragover turns the highlight
    // on again.
    onDragLeave: () => setOver(false),
    onDrop(event: DragEvent) {
      // Empty when the drop carried no card, and the event is then left to other handlers.
      const path = event.dataTransfer?.getData(baseRowDragType);
      setOver(false);
      if (!path) return;
      event.preventDefault();
      // `rows` holds indices into `view.rows`. A card dropped on the column that it is already in
      // writes nothing.
      if (!rows.some((index) => view.rows[index]?.path === path)) move(path, own);
    },
  };
  // `index` is the row's place in the whole view, not in this column, and also finds its cover in
  // `view.images`.
  const card = (index: number) => {
    const row = view.rows[index];
    if (!row) return null;
    // False when cards can't move, and spreading false adds no attributes.
    const moving = canMove && {
      onDragStart: (event: DragEvent) => event.dataTransfer?.setData(baseRowDragType, row.path),
      onContextMenu: (event: MouseEvent) => openContextMenu(event, cardMenu(row.path)),
    };
    return (
      <RowLink key={row.path} path={row.path} class="orvu-card orvu-base-card" {...moving}>
        {view.image !== null && <CardCover image={view.images[index]} contain={view.image_contain} />}
        <CardText row={row} columns={view.columns} title={title} />
      </RowLink>
    );
  };
  // Starts the note with the column's value, so that it belongs here: in a column "Done" grouped
  // by `status`, it passes `status` as "Done".
  const addNote = own && (() => onNew({ [own.key]: own.value }));

  return (
    <div class={isOver ? 'orvu-base-column is-drop' : 'orvu-base-column'} {...dropping}>
      <div class="orvu-board-head" {...head}>
        <span class="orvu-board-dot" style={label === null ? undefined : { '--h': chipHue(label) }} />
        <span class="orvu-board-name">{name}</span>
        <span class="orvu-badge mod-count">{count}</span>
        <span class="orvu-spacer" />
        {addNote && <IconButton icon="plus" label={`New note in ${name}`} onClick={addNote} />}
      </div>
      <div class="orvu-board-body">
        {shown.slice(0, drawn).map(card)}
        {shown.length > drawn && <ListEnd key={drawn} onNear={grow} />}
        {shown.length <= drawn && rows.length > shown.length && (
          <ShowAllButton total={rows.length} onClick={() => showAll(name)} />
        )}
      </div>
      {addNote && (
        <button type="button" class="orvu-board-add" onClick={addNote}>
          <Icon name="plus" />
          New note
        </button>
      )}
    </div>
  );
}
