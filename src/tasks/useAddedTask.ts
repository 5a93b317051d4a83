import { useSignalEffect } from '@preact/signals';
import type { RefObject } from 'preact';
import { useRef, useState } from 'preact/hooks';
import { toast } from '../shared/toast/toast';
import { inTaskList, smartLists, type TaskList } from '../state/tasks/taskLists';
import { tasksByPath } from '../state/tasks/taskMap';
import { today } from '../state/today';
import { openTaskDetail } from './detail/openTaskDetail';
import { isTaskEntry } from './order/nestTasks';
import { addedTask } from './quickAdd/quickAddTask';
import { revealTaskRow, type WindowedPaths } from './revealTaskRow';
import type { RowGroup } from './taskPipeline';
import { toggleTaskGroupCollapsed } from './view/viewState';

type PathsOf = (groups: readonly RowGroup[]) => ReturnType<WindowedPaths>;

/** The lines of the list layout. */
export const entryPaths: PathsOf = (groups) =>
  groups.map(({ entries }) => entries.map((entry) => (isTaskEntry(entry) ? entry.task.path : null)));

/** The paths of a table's tasks, group by group. */
export const rowPaths: PathsOf = (groups) => groups.map(({ rows }) => rows.map(({ task }) => task.path));

interface Shown {
  readonly list: TaskList;
  readonly layout: string;
  readonly collapsed: ReadonlySet<string>;
  readonly groups: readonly RowGroup[];
}

function tellWhereItWent(path: string): void {
  const task = tasksByPath.peek().get(path);
  const home = (['inbox', 'today', 'upcoming', 'completed'] as const).find(
    (kind) => task && inTaskList(task, { kind }, today.peek()),
  );
  if (home) toast(`Added to ${smartLists[home].label}`, { label: 'Open', run: () => openTaskDetail(path) });
}

/**
 * Brings a task that was just made into view, or tells where it is when the screen doesn't show it. Answers the path of the
 * last one: a layout that doesn't draw all of its tasks draws this one.
 */
export function useAddedTask(screen: RefObject<HTMLElement | null>, shown: Shown): string | null {
  const [added, setAdded] = useState<string | null>(null);
  const latest = useRef(shown);
  latest.current = shown;
  useSignalEffect(() => {
    const path = addedTask.value;
    if (path === null) return;
    addedTask.value = null;
    setAdded(path);
    requestAnimationFrame(() => {
      const { list, layout, collapsed, groups } = latest.current;
      const group = groups.find(({ rows }) => rows.some(({ task }) => task.path === path));
      if (group && collapsed.has(group.id)) toggleTaskGroupCollapsed(list, group.id);
      const paths = () => (layout === 'table' ? rowPaths : entryPaths)(latest.current.groups);
      if (screen.current) revealTaskRow(screen.current, path, paths, undefined, () => tellWhereItWent(path));
    });
  });
  return added;
}
