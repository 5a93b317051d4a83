import type { ComponentChildren } from 'preact';
import { relativeDayLabel } from '../../shared/dates/dayLabels';
import { type IsoDate, todayIso } from '../../shared/dates/days';
import { baseName } from '../../shared/pathParts';
import { cleanLinkText } from '../../shared/text/linkText';
import type { TaskColumn } from '../../state/settings/taskViewSettings';
import { humanize } from '../../state/tasks/taskGlyphs';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { TaskIdChip, TaskPriorityMark } from '../marks/Marks';
import { StatusButton } from '../marks/StatusButton';
import { RepeatMark, TaskDateChip } from '../rows/TaskDateChip';
import { FlagMark, HuedChips, type SubtaskCount } from '../rows/TaskMeta';
import { TaskTitle } from '../rows/TaskTitle';

/** The columns that can be chosen, and the one for ids, which comes by itself. */
export type TableColumn = TaskColumn | 'id';

interface CellFacts {
  readonly depth: number;
  readonly subtasks: SubtaskCount | undefined;
  readonly today: IsoDate;
}

interface ColumnRow {
  readonly header: string;
  readonly numeric?: true;
  readonly cell: (task: TaskRecord, facts: CellFacts) => ComponentChildren;
}

export const taskColumnCells: Readonly<Record<TableColumn, ColumnRow>> = {
  id: { header: 'ID', cell: (task) => <TaskIdChip task={task} /> },
  title: {
    header: 'Task',
    cell: (task, { depth }) => (
      <div class="orvu-task-table-title" style={{ '--depth': depth }}>
        <StatusButton task={task} />
        <TaskTitle task={task} />
      </div>
    ),
  },
  status: { header: 'Status', cell: ({ status }) => status && humanize(status) },
  priority: {
    header: 'Priority',
    cell: (task) => (
      <>
        <TaskPriorityMark task={task} />
        {task.priority && humanize(task.priority)}
      </>
    ),
  },
  flag: { header: 'Flag', cell: ({ flagged }) => flagged && <FlagMark size={11} /> },
  due: { header: 'Due', cell: ({ due }, { today }) => <TaskDateChip when={due} kind="due" today={today} /> },
  scheduled: {
    header: 'Scheduled',
    cell: ({ scheduled }, { today }) => <TaskDateChip when={scheduled} kind="scheduled" today={today} />,
  },
  repeat: { header: 'Repeat', cell: (task) => <RepeatMark task={task} /> },
  folder: { header: 'List', cell: ({ folder }) => baseName(folder) },
  contexts: { header: 'Contexts', cell: ({ contexts }) => <HuedChips labels={contexts} /> },
  projects: { header: 'Projects', cell: ({ projects }) => <HuedChips labels={projects.map(cleanLinkText)} /> },
  group: { header: 'Group', cell: ({ group }) => group && <HuedChips labels={[group]} /> },
  subtasks: {
    header: 'Subtasks',
    numeric: true,
    cell: (_, { subtasks }) => subtasks && `${subtasks.done}/${subtasks.total}`,
  },
  created: {
    header: 'Created',
    cell: ({ ctimeMs }, { today }) => relativeDayLabel(todayIso(new Date(ctimeMs)), today),
  },
  completed: {
    header: 'Completed',
    cell: ({ completedDate }, { today }) => completedDate && relativeDayLabel(completedDate, today),
  },
};
