/*
 * Pairs the ids of groupings, sorts and layouts with the words and icons that the toolbar shows.
 * The order of the options comes from the lists in the settings, not from the records here.
 */
import { type TaskGrouping, type TaskSort, taskLayouts, taskSorts } from '../../state/settings/taskViewSettings';

/**
 * Used both as the text of the grouping button and for the entries of its menu.
 */
export const groupingLabels: Readonly<Record<TaskGrouping, string>> = {
  date: 'By date',
  day: 'By day',
  group: 'By group',
  priority: 'By priority',
  status: 'By status',
  project: 'By project',
  none: 'Ungrouped',
};

const sortLabels: Readonly<Record<TaskSort, string>> = {
  due: 'Due date',
  priority: 'Priority',
  title: 'Title',
  created: 'Created',
  completed: 'Completed date',
};

export const sortOptions = taskSorts.map((id) => ({ id, label: sortLabels[id] }));

/**
 * Typed by the members of taskLayouts, so a layout without an icon and label fails the type check.
 */
const layoutLooks: Readonly<Record<(typeof taskLayouts)[number], { readonly icon: string; readonly label: string }>> = {
  list: { icon: 'list', label: 'List' },
  table: { icon: 'table', label: 'Table' },
  board: { icon: 'columns-3', label: 'Board' },
  calendar: { icon: 'calendar', label: 'Calendar' },
  timeline: { icon: 'rows-3', label: 'Timeline' },
};

export const layoutOptions = taskLayouts.map((id) => ({ id, ...layoutLooks[id] }));
