import type { BaseViewConfig } from '../../bridge/records/bases';
import { confirm } from '../../shared/dialog/dialogState';
import { closePopover } from '../../shared/popover/popoverState';
import { preferences } from '../../state/settings/preferences';
import { viewSet } from '../baseHost';
import { type BarState, viewName } from './barState';

/** "View 3" for the third, or the next that is free. */
function nextViewName(tabs: readonly BaseViewConfig[]): string {
  let number = tabs.length + 1;
  while (tabs.some(({ name }) => name === `View ${number}`)) number++;
  return `View ${number}`;
}

/** Adds a view at the end, selects it and answers its name. Null when the host refuses. */
export function addView({ result: { tabs }, onOps, onSelect }: BarState): string | null {
  const name = nextViewName(tabs);
  if (!onOps([{ op: 'viewAdd', after: null, name, type: preferences.peek().basesDefaultViewType }])) return null;
  onSelect(tabs.length, name);
  return name;
}

/** Moves a view so that it ends up at `to`. The selected one stays selected. */
export function moveView({ result, editable, onOps }: BarState, from: number, to: number): void {
  if (editable && from !== to && result.tabs[to]) onOps([{ op: 'viewMove', view: from, to }]);
}

function settingsToCopy(tab: BaseViewConfig): Record<string, unknown> {
  const { filters, order, sort, limit, summaries, image, markers, separator } = tab;
  const shared = {
    filters,
    order,
    sort,
    groupBy: tab.group_by,
    limit,
    summaries,
    columnSize: tab.column_size.length > 0 ? Object.fromEntries(tab.column_size) : null,
    image,
    imageFit: tab.image_contain ? 'contain' : null,
    dateProperty: tab.date_property,
    rowHeight: tab.row_height,
  };
  if (tab.kind.kind === 'plugin') return shared;
  return {
    ...shared,
    cardSize: tab.card_size,
    imageAspectRatio: tab.image_aspect_ratio,
    markers,
    separator,
    indentProperties: tab.indent_properties || null,
    columnWidth: tab.column_width,
    hideEmptyColumns: tab.hide_empty_columns || null,
    columnOrder: tab.column_order,
  };
}

/** Puts a copy behind a view and selects it. */
export function duplicateView({ onOps, onSelect }: BarState, index: number, tab: BaseViewConfig): void {
  const name = `${tab.name} copy`;
  const settings = Object.entries(settingsToCopy(tab)).map(([key, value]) => viewSet(index + 1, key, value));
  closePopover();
  if (onOps([{ op: 'viewAdd', after: index, name, type: tab.type_raw }, ...settings])) onSelect(index + 1, name);
}

/** Removes a view, after asking where the user wants that. */
export async function deleteView(
  { result, active, onOps, onSelect }: BarState,
  index: number,
  tab: BaseViewConfig,
): Promise<void> {
  const question = {
    title: `Delete “${viewName(tab)}”?`,
    body: 'The view is removed from the .base file. The notes it showed are untouched.',
    confirmLabel: 'Delete view',
    destructive: true,
  };
  if (preferences.peek().basesConfirmDeleteView && !(await confirm(question))) return;
  const left = result.tabs.filter((other) => other !== tab);
  const next = Math.max(0, index - 1);
  closePopover();
  if (onOps([{ op: 'viewRemove', view: index }]) && index === active) onSelect(next, left[next]?.name);
}
