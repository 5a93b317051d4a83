/*
 * Picks the component that draws a view. Charts and plugin views are settled first because they
 * need their own fields from the kind; the others are looked up in a table and get the layout
 * props unchanged.
 */
import type { ComponentType } from 'preact';
import type { ViewKind } from '../../bridge/records/bases';
import { BoardKind } from '../board/BoardKind';
import type { LayoutProps } from '../layoutProps';
import { TableKind } from '../table/TableKind';
import { CalendarKind } from './CalendarKind';
import { CardsKind } from './CardsKind';
import { ChartKind, UnknownKind } from './ChartKind';
import { GalleryKind } from './GalleryKind';
import { ListKind } from './ListKind';
import { effectiveViewKind } from './layouts';

/**
 * Partial, so a kind may lack an entry; the lookup then gives undefined and `Layout` shows the
 * tab's raw type as unknown.
 */
const rowLayouts: Readonly<Partial<Record<ViewKind['kind'], ComponentType<LayoutProps>>>> = {
  table: TableKind,
  cards: CardsKind,
  list: ListKind,
  gallery: GalleryKind,
  kanban: BoardKind,
  calendar: CalendarKind,
};

/** The rows of a view, drawn as its kind says. */
export function Layout(props: LayoutProps) {
  const kind = effectiveViewKind(props.view.kind);
  if (kind.kind === 'chart') return <ChartKind spec={kind.spec} />;
  if (kind.kind === 'plugin') return <UnknownKind id={kind.id} owner={kind.owner} />;
  const Rows = rowLayouts[kind.kind];
  return Rows ? <Rows {...props} /> : <UnknownKind id={props.tab.type_raw} owner={null} />;
}
