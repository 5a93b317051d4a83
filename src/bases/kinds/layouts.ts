import type { ViewKind } from '../../bridge/records/bases';

/** The layouts that can be chosen, in the order in which they are offered. */
export const viewLayoutLabels: Readonly<Record<Exclude<ViewKind['kind'], 'plugin'>, string>> = {
  table: 'Table',
  cards: 'Cards',
  list: 'List',
  gallery: 'Gallery',
  kanban: 'Board',
  calendar: 'Calendar',
  chart: 'Chart',
};

/** The glyph of each layout. */
const viewLayoutIcons: Readonly<Record<ViewKind['kind'], string>> = {
  table: 'table',
  cards: 'rows-3',
  list: 'list',
  gallery: 'image',
  kanban: 'columns-2',
  calendar: 'calendar',
  chart: 'chart-line',
  plugin: 'circle-alert',
};

/** What a view is drawn as: a plugin's layout stands for the one that comes closest to it, if any does. */
export function effectiveViewKind(kind: ViewKind): ViewKind {
  return kind.kind === 'plugin' && kind.approximate_as ? effectiveViewKind(kind.approximate_as) : kind;
}

/** The glyph of a view. A newer host may name a layout that isn't known here. */
export function viewIcon(kind: ViewKind): string {
  return viewLayoutIcons[effectiveViewKind(kind).kind] ?? viewLayoutIcons.plugin;
}
