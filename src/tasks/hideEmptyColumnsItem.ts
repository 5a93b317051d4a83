import type { MenuItem } from '../shared/menu/menuState';
import { patchPreferences, preferences } from '../state/settings/preferences';

/** The board's switch, as the menus of its columns and of the toolbar have it. */
export function hideEmptyColumnsItem(): MenuItem {
  const checked = preferences.value.taskBoardHideEmpty;
  return {
    label: 'Hide empty columns',
    icon: 'columns-3',
    checked,
    run: () => patchPreferences({ taskBoardHideEmpty: !checked }),
  };
}
