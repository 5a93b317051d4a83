/*
 * Builds the filter menu of a task list and writes the changes to its filter. The menu is made
 * from a snapshot of the stored filter, with one submenu for each criterion that takes several
 * values and a tick for each that is on or off. Every entry that changes something ends in
 * patchTaskFilter, which merges the change into what is stored at that moment.
 */
import type { MenuEntry, MenuItem } from '../../shared/menu/menuState';
import { preferences } from '../../state/settings/preferences';
import { emptyTaskFilter, type TaskFilter } from '../../state/settings/taskViewSettings';
import { activeFilterCount } from '../../state/tasks/taskFilter';
import type { TaskList } from '../../state/tasks/taskLists';
import { allTasks } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { saveTaskViewState, taskViewState } from '../view/viewState';

/**
 * The most values a submenu lists before the rest are merely counted.
 */
const filterMenuLimit = 20;

function filtersOf(view: TaskList): TaskFilter {
  // Peeks, so a caller that renders doesn't subscribe to all preferences through this read.
  return taskViewState(view, preferences.peek().taskViews).filters;
}

/** Changes some criteria of a list's filter, and keeps the others as they are stored now. */
export function patchTaskFilter(view: TaskList, change: Partial<TaskFilter>): void {
  // The stored criteria are spread first so that the change wins. They are read here and not
  // passed in, so a delayed change, such as a typed title, keeps ticks made in the meantime.
  saveTaskViewState(view, { filters: { ...filtersOf(view), ...change } }, preferences.peek().taskViews);
}

/** The texts that tasks have in some field, each once, sorted. */
function distinctTaskValues(pick: (task: TaskRecord) => readonly string[]): string[] {
  // Empty texts are dropped, which lets a picker answer '' for a task that has no value.
  return [...new Set(allTasks.value.flatMap(pick))].filter((value) => value !== '').sort((a, b) => a.localeCompare(b));
}

/** A submenu that ticks values. The chosen ones are always there, or nobody could take them back. */
function filterValueItems(
  used: readonly string[],
  chosen: readonly string[],
  onChange: (chosen: string[]) => void,
): MenuItem[] {
  // Chosen values that the first 20 in use would not show, because they stand further down or no
  // task has them any more.
  const hidden = chosen.filter((value) => !used.slice(0, filterMenuLimit).includes(value));
  // Those go to the top and are taken out of the rest, so none is listed twice. With v1 to v25 in
  // use and v23 chosen, the menu shows v23 and then v1 to v19.
  const values = [...hidden, ...used.filter((value) => !hidden.includes(value))];
  if (values.length === 0) return [{ label: 'None in use', disabled: true }];
  const items = values.slice(0, filterMenuLimit).map((value) => {
    const checked = chosen.includes(value);
    // Hands over the whole new selection, not the difference. With a and b chosen, a click on a
    // gives [b], and a click on c gives [a, b, c].
    const run = () => onChange(checked ? chosen.filter((other) => other !== value) : [...chosen, value]);
    return { label: value, checked, keepOpen: true, run };
  });
  // Zero or less when everything fits. With 25 values it is 5, and a disabled line says so.
  const rest = values.length - filterMenuLimit;
  return rest > 0 ? [...items, { label: `… and ${rest} more`, disabled: true }] : items;
}

/**
 * Each key is also the name of the filter's field, which is how one loop can read and patch them
 * all. The values are functions, so they are collected when the menu is built and not when the
 * module loads.
 */
const valueCriteria = [
  { key: 'priority', label: 'Priority', icon: 'arrow-down-up', values: () => taskVocabularyCached().priority },
  { key: 'status', label: 'Status', icon: 'circle-check-big', values: () => taskVocabularyCached().status },
  { key: 'contexts', label: 'Context', icon: 'tags', values: () => distinctTaskValues(({ contexts }) => contexts) },
  { key: 'groups', label: 'Group', icon: 'list-tree', values: () => distinctTaskValues(({ group }) => [group ?? '']) },
  { key: 'folders', label: 'Folder', icon: 'folder', values: () => distinctTaskValues(({ folder }) => [folder]) },
] as const;

const switchCriteria = [
  { key: 'flaggedOnly', label: 'Flagged only', icon: 'flag' },
  { key: 'archived', label: 'Show archived', icon: 'archive' },
] as const;

/** The filter of a list as it is now. */
export function taskFilterMenu(view: TaskList): MenuEntry[] {
  // Ticks, and the state of "Clear filters", come from this one read.
  const filters = filtersOf(view);
  return [
    { heading: 'Filter' },
    ...valueCriteria.map(({ key, values, ...item }) => ({
      ...item,
      items: filterValueItems(values(), filters[key], (chosen) => patchTaskFilter(view, { [key]: chosen })),
    })),
    'sep',
    ...switchCriteria.map(({ key, ...item }) => ({
      ...item,
      checked: filters[key],
      keepOpen: true,
      run: () => patchTaskFilter(view, { [key]: !filters[key] }),
    })),
    {
      label: 'Clear filters',
      icon: 'eraser',
      disabled: activeFilterCount(filters) === 0,
      // Goes through the same merge, so each criterion in emptyTaskFilter replaces the stored one.
      run: () => patchTaskFilter(view, emptyTaskFilter),
    },
  ];
}
