/*
 * Chooses the component that draws the rows of a view. The kind first goes through
 * `effectiveViewKind`; charts and plugin kinds then branch off with props of their own, and the
 * rest are looked up in a table whose components all take the same `LayoutProps`.
 */
import type { ComponentType } from 'preact';
import type { ViewKind } from '../bridge/records/bases';
import { BoardKind } from './board/BoardKind';
import { CardsKind } from './kinds/CardsKind';
import { ChartKind, UnknownKind } from './kinds/ChartKind';
import { GalleryKind } from './kinds/GalleryKind';
import { ListKind } from './kinds/ListKind';
import { CalendarKind } from './kinds/MonthsKind';
import type { LayoutProps } from './layoutProps';
import { effectiveViewKind } from './layouts';
import { TableKind } from './table/TableKind';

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
  // The table is partial: a kind without an entry ends in `UnknownKind`, named by the raw type
  // from the tab.
  const Rows = rowLayouts[kind.kind];
  return Rows ? <Rows {...props} /> : <UnknownKind id={props.tab.type_raw} owner={null} />;
}
