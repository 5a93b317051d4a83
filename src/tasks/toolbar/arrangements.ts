import type { TaskGrouping, TaskLayout, TaskSort } from '../../state/settings/taskViewSettings';

export const groupingLabels: Readonly<Record<TaskGrouping, string>> = {
  date: 'By date',
  day: 'By day',
  group: 'By group',
  priority: 'By priority',
  status: 'By status',
  project: 'By project',
  none: 'Ungrouped',
};

export const sortOptions: readonly { readonly id: TaskSort; readonly label: string }[] = [
  { id: 'due', label: 'Due date' },
  { id: 'priority', label: 'Priority' },
  { id: 'title', label: 'Title' },
  { id: 'created', label: 'Created' },
  { id: 'completed', label: 'Completed date' },
];

export const layoutOptions: readonly { readonly id: TaskLayout; readonly icon: string; readonly label: string }[] = [
  { id: 'list', icon: 'list', label: 'List' },
  { id: 'table', icon: 'table', label: 'Table' },
  { id: 'board', icon: 'columns-3', label: 'Board' },
  { id: 'calendar', icon: 'calendar', label: 'Calendar' },
  { id: 'timeline', icon: 'rows-3', label: 'Timeline' },
];
