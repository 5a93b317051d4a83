/*
 * Draws the strip of marks and dates for one task, given the path of its note, and ends it with a
 * button that changes the status. The record comes from the task map first and from the note's own
 * metadata second; if neither gives one, nothing is drawn.
 */
import { TextButton } from '../../shared/controls/TextButton';
import { tasksByPath } from '../../state/tasks/taskMap';
import { taskRecordFromMeta } from '../../state/tasks/taskRecord';
import { oppositeStatus, toggleTaskDone } from '../../state/tasks/taskStatus';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { today } from '../../state/today';
import { currentNoteMeta } from '../../state/vault/currentNoteMeta';
import { TaskIdChip, TaskPriorityMark } from '../marks/Marks';
import { StatusButton } from '../marks/StatusButton';
import { RepeatMark, TaskDateChip } from './TaskDateChip';

/**
 * A missing meta is passed on as it is, so one falsy check in the caller covers both sources.
 */
function recordFromIndex(path: string) {
  const meta = currentNoteMeta(path);
  return meta && taskRecordFromMeta(meta, taskVocabularyCached());
}

/** The marks of a task above the properties of its note, with a button that finishes or reopens it. */
export function TaskBand({ path }: { readonly path: string }) {
  // Reading `.value` subscribes the band to the map, so it is drawn again when the map changes.
  const task = tasksByPath.value.get(path) ?? recordFromIndex(path);
  if (!task) return null;
  return (
    <div class="orvu-task-header">
      <TaskIdChip task={task} />
      <StatusButton task={task} />
      <TaskPriorityMark task={task} />
      <TaskDateChip when={task.due} kind="due" today={today.value} />
      <TaskDateChip when={task.scheduled} kind="scheduled" today={today.value} />
      <RepeatMark task={task} />
      <span class="orvu-spacer" />
      {oppositeStatus(task.done) !== undefined && (
        <TextButton label={task.done ? 'Reopen' : 'Mark complete'} onClick={() => toggleTaskDone(path)} />
      )}
    </div>
  );
}
