import { useMemo, useState } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { Icon } from '../../shared/icons/Icon';
import { useRowWindow } from '../../shared/windowedList/useRowWindow';
import { TablePadRow } from '../../shared/windowedList/WindowPad';
import type { TaskColumn, TaskGrouping } from '../../state/settings/taskViewSettings';
import { statusGlyph } from '../../state/tasks/taskGlyphs';
import type { TaskList } from '../../state/tasks/taskLists';
import { tasksByPath } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { today } from '../../state/today';
import { GroupHeading } from '../GroupHeading';
import { TaskAdd } from '../quickAdd/TaskAdd';
import { subtaskCount } from '../rows/subtaskCount';
import type { SubtaskCount } from '../rows/TaskMeta';
import { selectOnPress } from '../rows/taskPointer';
import type { RowGroup } from '../taskPipeline';
import { selectedTaskPaths, taskCursor } from '../view/selection';
import { type TableColumn, taskColumnCells } from './taskColumnCells';

interface TaskTableProps {
  readonly groups: readonly RowGroup[];
  readonly view: TaskList;
  readonly columns: readonly TaskColumn[];
  readonly collapsed: ReadonlySet<string>;
  readonly by: TaskGrouping;
  readonly onToggleGroup: (id: string) => void;
}

function withIdColumn(columns: readonly TableColumn[]): readonly TableColumn[] {
  return columns.toSpliced(Math.max(0, columns.indexOf('title')), 0, 'id');
}

function cellAttributes(column: TableColumn) {
  return { 'data-orvu-col': column, 'data-orvu-numeric': taskColumnCells[column].numeric && '' };
}

/** The table layout: the chosen columns, a band for each group, and the rows that are in view. */
export function TaskTable({ groups, view, columns, collapsed, by, onToggleGroup }: TaskTableProps) {
  const hasIds = useMemo(() => groups.some(({ rows }) => rows.some(({ task }) => task.id !== null)), [groups]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same columns keep their list, which rows compare
  const shown = useMemo(() => (hasIds ? withIdColumn(columns) : columns), [hasIds, columns.join()]);
  const { root, slices } = useRowWindow(
    groups.map(({ id, rows }) => (collapsed.has(id) ? 0 : rows.length)),
    false,
  );
  // Kept while the table scrolls: what is the same element isn't drawn again.
  const head = useMemo(() => <TableHead columns={shown} />, [shown]);
  const bands = useMemo(
    () =>
      groups.map((group) => (
        <GroupBand key="band" columns={shown.length} {...{ group, by, collapsed, onToggleGroup }} />
      )),
    [groups, shown.length, by, collapsed, onToggleGroup],
  );
  return (
    <table ref={root} class="orvu-task-table">
      {head}
      {groups.map((group, index) => {
        const { id, rows } = group;
        const { first = 0, count = 0, padTop = 0, padBottom = 0 } = slices[index] ?? {};
        return (
          <tbody key={id || 'all'} data-orvu-win={index}>
            {bands[index]}
            <TablePadRow columns={shown.length} height={padTop} />
            {rows.slice(first, first + count).map(({ task, depth, orphan }) => (
              <TableRow
                key={task.path}
                // A held task is placed by what it was, and drawn as it is.
                task={tasksByPath.value.get(task.path) ?? task}
                columns={shown}
                // The table has no line for a parent from another group.
                depth={orphan ? depth - 1 : depth}
                subtasks={subtaskCount(task.path)}
                selected={selectedTaskPaths.value.has(task.path)}
                cursor={taskCursor.value === task.path}
              />
            ))}
            <TablePadRow columns={shown.length} height={padBottom} />
          </tbody>
        );
      })}
      <AddRow view={view} columns={shown.length} />
    </table>
  );
}

function TableHead({ columns }: { readonly columns: readonly TableColumn[] }) {
  return (
    <thead>
      <tr>
        {columns.map((column) => (
          <th key={column} scope="col" {...cellAttributes(column)}>
            {taskColumnCells[column].header}
          </th>
        ))}
      </tr>
    </thead>
  );
}

interface GroupBandProps extends Pick<TaskTableProps, 'by' | 'collapsed' | 'onToggleGroup'> {
  readonly group: RowGroup;
  readonly columns: number;
}

function GroupBand({ group, columns, by, collapsed, onToggleGroup }: GroupBandProps) {
  const { id, label, rows } = group;
  if (label === '') return null;
  return (
    <tr class="orvu-task-table-group" data-orvu-win-lead="">
      <th colSpan={columns} scope="colgroup">
        <div>
          <GroupHeading
            {...{ group, by }}
            count={rows.length}
            collapsed={collapsed.has(id)}
            onToggle={() => onToggleGroup(id)}
          />
        </div>
      </th>
    </tr>
  );
}

interface TableRowProps {
  readonly task: TaskRecord;
  readonly columns: readonly TableColumn[];
  readonly depth: number;
  readonly subtasks: SubtaskCount | undefined;
  readonly selected: boolean;
  readonly cursor: boolean;
}

function TableRow({ task, columns, depth, subtasks, selected, cursor }: TableRowProps) {
  const facts = { depth, subtasks, today: today.value };
  return (
    <tr
      class={classNames(task.done && 'is-done', selected && 'is-selected')}
      data-kind={statusGlyph(task.status, taskVocabularyCached()).kind}
      data-orvu-task={task.path}
      aria-selected={selected}
      tabIndex={cursor ? 0 : -1}
      {...selectOnPress(task.path)}
    >
      {columns.map((column) => (
        <td key={column} {...cellAttributes(column)}>
          {taskColumnCells[column].cell(task, facts)}
        </td>
      ))}
    </tr>
  );
}

function AddRow({ view, columns }: { readonly view: TaskList; readonly columns: number }) {
  const [isAdding, setAdding] = useState(false);
  return (
    <tfoot>
      <tr>
        <td colSpan={columns}>
          <button type="button" class="orvu-task-table-add" hidden={isAdding} onClick={() => setAdding(true)}>
            <Icon name="plus" size={14} />
            New task
          </button>
          {isAdding && <TaskAdd view={view} onClose={() => setAdding(false)} />}
        </td>
      </tr>
    </tfoot>
  );
}
