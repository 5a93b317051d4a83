import type { TaskVocabulary } from '../../bridge/records/schema';
import { fileMenu } from '../../components/fileMenus/fileMenu';
import type { IsoDate } from '../../shared/dates/days';
import { prompt } from '../../shared/dialog/dialogState';
import type { MenuEntry } from '../../shared/menu/menuState';
import { startFocus } from '../../state/focusTimer';
import { renameTask, renamingTaskPath } from '../../state/tasks/renameTask';
import {
  setTaskArchived,
  setTaskField,
  setTaskFlagged,
  setTaskRecurrence,
  setTasksDate,
} from '../../state/tasks/taskFields';
import { humanize } from '../../state/tasks/taskGlyphs';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskStatusItems } from '../marks/markMenus';

async function askForTitle({ path, title }: TaskRecord): Promise<void> {
  const typed = await prompt({ title: 'Rename', label: 'Title', value: title, confirmLabel: 'Rename' });
  if (typed !== null) renameTask(path, typed);
}

/** What can be done with a task, wherever it is drawn. A row or card has a field for its title `inPlace`. */
export function taskMenuEntries(
  task: TaskRecord,
  today: IsoDate,
  vocabulary: TaskVocabulary,
  { inPlace = false } = {},
): MenuEntry[] {
  const { path } = task;
  const rename = () => {
    if (inPlace) renamingTaskPath.value = path;
    else void askForTitle(task);
  };
  const repeats = [...vocabulary.recurrence, null].map((recurrence) => ({
    label: recurrence === null ? 'No repeat' : humanize(recurrence),
    radio: true,
    checked: recurrence === task.recurrence,
    run: () => setTaskRecurrence(path, recurrence),
  }));
  const clearDue = { label: 'Clear due date', icon: 'eraser', run: () => setTasksDate([path], 'due', null) };
  return [
    { heading: 'Task' },
    { label: 'Status', icon: 'square-check', items: taskStatusItems(task) },
    { label: task.flagged ? 'Unflag' : 'Flag', icon: 'flag', run: () => setTaskFlagged(path, !task.flagged) },
    { label: 'Start focus', icon: 'alarm-clock', disabled: task.done, run: () => startFocus(path) },
    { label: 'Due today', icon: 'calendar', run: () => setTaskField(path, 'due', today) },
    ...(task.due === null ? [] : [clearDue]),
    { label: 'Repeat', icon: 'refresh-cw', items: repeats },
    {
      label: task.archived ? 'Unarchive' : 'Archive',
      icon: 'archive',
      run: () => setTaskArchived(path, !task.archived),
    },
    'sep',
    ...fileMenu(path, { label: 'Rename', icon: 'pencil', run: rename }),
  ];
}
