import type { BaseViewConfig } from '../../bridge/records/bases';
import type { MenuEntry } from '../../shared/menu/menuState';
import { moveItem } from '../../shared/moveItem';
import { groupByKeys } from '../baseHost';
import { summaryMenu } from '../columns/summaries';
import type { SetViewKeys } from '../layoutProps';
import { moveEntries } from '../moveEntries';

/** The menu of a column's head. `order` are the ids of the visible columns. */
export function columnMenu(
  id: string,
  order: readonly string[],
  tab: BaseViewConfig,
  onView: SetViewKeys,
  rename: (() => void) | undefined,
): MenuEntry[] {
  const set = (key: string, value: unknown) => onView([[key, value]]);
  const by = (descending: boolean) => ({ property: id, descending });
  const index = order.indexOf(id);
  const isGrouped = tab.group_by?.property === id;
  return [
    { label: 'Sort ascending', icon: 'arrow-up-narrow-wide', run: () => set('sort', [by(false)]) },
    { label: 'Sort descending', icon: 'arrow-down-wide-narrow', run: () => set('sort', [by(true)]) },
    {
      label: 'Group by this',
      icon: 'group',
      radio: true,
      checked: isGrouped,
      run: () => onView(groupByKeys(tab, by(false))),
    },
    { label: 'Summarize', icon: 'sigma', items: summaryMenu(tab.summaries, id, (next) => set('summaries', next)) },
    'sep',
    { label: 'Rename', icon: 'pencil', disabled: !rename, run: rename },
    {
      label: 'Hide column',
      icon: 'eye-off',
      disabled: index < 0,
      run: () =>
        set(
          'order',
          order.filter((other) => other !== id),
        ),
    },
    'sep',
    ...moveEntries('columns', index, order.length, (from, to) => set('order', moveItem(order, from, to))),
  ];
}
