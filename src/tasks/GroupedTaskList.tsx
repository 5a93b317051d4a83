/*
 * Draws tasks in groups, with only a window of each group's rows in the page. `useRowWindow` takes
 * the number of entries of each group and gives back slices: where to start, how many to draw, and
 * the height to pad above and below. Groups, slices, bands and `data-orvu-win` are matched by
 * index alone, so they must keep the same order. Folding and the open composer come in as props,
 * while selection and cursor are read from signals for each row.
 */
import { useMemo } from 'preact/hooks';
import { IconButton } from '../shared/controls/IconButton';
import { useRowWindow } from '../shared/windowedList/useRowWindow';
import { GridPadRow } from '../shared/windowedList/WindowPad';
import type { TaskGrouping } from '../state/settings/taskViewSettings';
import type { TaskList } from '../state/tasks/taskLists';
import { tasksByPath } from '../state/tasks/taskMap';
import { GroupHeading, groupName } from './GroupHeading';
import { canDropIntoGroup } from './order/dateGroups';
import { isTaskEntry, type RowEntry } from './order/nestTasks';
import type { ComposerProps } from './quickAdd/composer';
import { TaskAdd } from './quickAdd/TaskAdd';
import { ParentContext } from './rows/ParentContext';
import { subtaskCount } from './rows/subtaskCount';
import { TaskRow } from './rows/TaskRow';
import { completedGroupId, type RowGroup } from './taskPipeline';
import { selectedTaskPaths, taskCursor } from './view/selection';
import { columnPatch } from './view/setTaskColumnValue';
import { toggleTaskGroupCollapsed } from './view/viewState';

interface GroupedTaskListProps extends ComposerProps {
  readonly groups: readonly RowGroup[];
  readonly view: TaskList;
  readonly by: TaskGrouping;
  readonly collapsed: ReadonlySet<string>;
}

function drawEntry(entry: RowEntry) {
  // The prefix sets the key of a parent's context line apart from that of a task row, which is the
  // bare path.
  if (!isTaskEntry(entry)) return <ParentContext key={`ctx:${entry.parent}`} path={entry.parent} over="rows" />;
  const { path } = entry.task;
  return (
    <TaskRow
      key={path}
      // A held task is placed by what it was, and drawn as it is.
      task={tasksByPath.value.get(path) ?? entry.task}
      depth={entry.depth}
      last={entry.last}
      subtasks={subtaskCount(path)}
      selected={selectedTaskPaths.value.has(path)}
      cursor={taskCursor.value === path}
    />
  );
}

interface GroupBandProps extends Pick<GroupedTaskListProps, 'view' | 'by' | 'collapsed' | 'onCompose'> {
  readonly group: RowGroup;
}

/** Names a group over its rows, folds it, and opens a line for a new task in it. */
function GroupBand({ group, view, by, collapsed, onCompose }: GroupBandProps) {
  const { id, label, rows } = group;
  if (label === '') return null;
  const toggle = () => toggleTaskGroupCollapsed(view, id);
  // A folded group is opened first, as its rows aren't drawn while it is folded. The check matters
  // because `toggle` would fold an open one.
  const addTask = () => {
    if (collapsed.has(id)) toggle();
    onCompose(id);
  };
  // The count is that of `rows`; `entries` can also hold context lines of parents, which are no
  // tasks of the group.
  return (
    <div class="orvu-task-group">
      <GroupHeading {...{ group, by }} count={rows.length} collapsed={collapsed.has(id)} onToggle={toggle} />
      <span class="orvu-spacer" />
      {id !== completedGroupId && canDropIntoGroup(by, id) && (
        <IconButton icon="plus" label={`New task in ${groupName(group, by)}`} onClick={addTask} />
      )}
    </div>
  );
}

/** The list layout: a band for each group, and those of its rows that are in view. */
export function GroupedTaskList({ groups, view, by, collapsed, composer, onCompose, onClose }: GroupedTaskListProps) {
  // A folded group counts as 0 but keeps its place. With 40 entries, a folded group and 12 entries
  // the hook gets [40, 0, 12], and index 2 still means the third group.
  const { root, slices } = useRowWindow(
    groups.map(({ id, entries }) => (collapsed.has(id) ? 0 : entries.length)),
    false,
  );
  // Kept while the list scrolls: what is the same element isn't drawn again.
  const bands = useMemo(
    () => groups.map((group) => <GroupBand key="band" {...{ group, view, by, collapsed, onCompose }} />),
    [groups, view, by, collapsed, onCompose],
  );
  // The line for a new task stands outside the `data-orvu-win` box, which holds just the windowed
  // rows and their padding.
  return (
    <div ref={root}>
      {groups.map(({ id, entries }, index) => {
        // With `first` 20 and `count` 15, entries 20 to 34 are drawn. A group that has no slice
        // gets no rows and no padding.
        const { first = 0, count = 0, padTop = 0, padBottom = 0 } = slices[index] ?? {};
        return (
          <div key={id || 'all'}>
            {bands[index]}
            {composer?.group === id && <TaskAdd view={view} fillIn={() => columnPatch(by, id)} onClose={onClose} />}
            <div data-orvu-win={index}>
              <GridPadRow height={padTop} />
              {entries.slice(first, first + count).map(drawEntry)}
              <GridPadRow height={padBottom} />
            </div>
          </div>
        );
      })}
    </div>
  );
}
