/** Finishing and reopening tasks. As in `taskFields`, a refusal is a toast; the answer is null then. */

import { batch } from '@preact/signals';
import { noteMeta } from '../../bridge/indexLookups';
import type { StatusChangeResult } from '../../bridge/records/tasks';
import type { PropertyValue } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import { todayIso } from '../../shared/dates/days';
import { toast } from '../../shared/toast/toast';
import { withFallback } from '../../shared/withFallback';
import { heldTasks, holdTaskRow } from './heldTasks';
import { changeTasks, currentFields, writeTaskPatch } from './taskFields';
import { bumpTaskRevision, projectProgress, taskParentOf, tasksByPath } from './taskMap';
import { type TaskRecord, taskRecordFromMeta } from './taskRecord';
import { initialStatus, taskVocabularyCached } from './taskVocabulary';

/** The task whose change was told last, and what takes that back. */
let told: { readonly path: string; readonly dismiss: () => void } | null = null;

/** The host keeps `completedDate`, and moves a repeating task on instead of finishing it. Throws when it refuses. */
function writeStatus(path: string, status: string): StatusChangeResult {
  const repeats = tasksByPath.peek().get(path)?.recurrence !== null;
  const before = repeats ? currentFields(path, ['status', 'completedDate', 'due', 'scheduled']) : {};
  const result = vaultStore().setTaskStatus(path, status, todayIso());
  if (result.rolled) {
    const { recurrence, due, scheduled } = result.rolled;
    const undo = { label: 'Undo', run: () => writeTaskPatch(path, before) };
    told = { path, dismiss: toast(`Repeats ${recurrence} — next ${due ?? scheduled ?? ''}`.trim(), undo) };
  } else if (!result.done && told?.path === path) told.dismiss();
  return result;
}

export function setTaskStatusOf(
  path: string,
  status: string,
  { hold = true }: { readonly hold?: boolean } = {},
): StatusChangeResult | null {
  return changeTasks([path], () => {
    if (hold) holdTaskRow(path);
    return writeStatus(path, status);
  });
}

/** Sets a property of any note. A task gets its status as everywhere else. Throws when the host refuses. */
export function setNoteProperty(path: string, key: string, value: PropertyValue): void {
  if (key === 'status' && typeof value === 'string' && tasksByPath.peek().has(path)) {
    holdTaskRow(path);
    writeStatus(path, value);
  } else vaultStore().propSet(path, key, value);
}

/**
 * Whether a repeating task was ticked a moment ago. It is open again at once, so until its row is let go another tap
 * belongs to the first: it would skip a day.
 */
export function hasJustMovedOn({ path, recurrence, done, due, scheduled }: TaskRecord): boolean {
  const held = recurrence === null || done ? undefined : heldTasks.value.get(path);
  return held !== undefined && !held.done && (held.due !== due || held.scheduled !== scheduled);
}

/** Whether a tick has been made already: here a moment ago, or elsewhere since the task was drawn. Then it is read again. */
function isTicked(task: TaskRecord): boolean {
  if (hasJustMovedOn(task)) return true;
  if (task.recurrence === null || task.done) return false;
  const meta = withFallback(() => noteMeta(task.path), null);
  const now = meta && taskRecordFromMeta(meta, taskVocabularyCached());
  if (!now || (now.due === task.due && now.scheduled === task.scheduled)) return false;
  holdTaskRow(task.path);
  bumpTaskRevision([task.path]);
  return true;
}

function clearTaskStatus(path: string): boolean {
  return writeTaskPatch(path, { status: null, completedDate: null });
}

/** Gives a task the status that it had, which may be none. */
function restoreTaskStatus(path: string, status: string | null): boolean {
  return status === null ? clearTaskStatus(path) : setTaskStatusOf(path, status) !== null;
}

/** The status that finishes or reopens a task. Undefined in a vault that has no word for it. */
export function oppositeStatus(isDone: boolean): string | undefined {
  const vocabulary = taskVocabularyCached();
  return isDone ? initialStatus(vocabulary) : vocabulary.completed[0];
}

/** Finishes an open task, with a toast that takes it back, or reopens a done one. Null when nothing was written. */
export function toggleTaskDone(
  path: string,
  { quiet = false, onUndo }: { readonly quiet?: boolean; readonly onUndo?: () => void } = {},
): StatusChangeResult | null {
  const task = tasksByPath.peek().get(path);
  if (task && isTicked(task)) return null;
  const status = oppositeStatus(task?.done ?? false);
  const result = status === undefined ? null : setTaskStatusOf(path, status);
  if (!quiet && task && !task.done && result?.done) told = { path, dismiss: completionToast(task, onUndo) };
  return result;
}

/** Tells that a task is finished, or how far its parent has come by that. `task` is the record from before. */
function completionToast(task: TaskRecord, onUndo?: () => void): () => void {
  const run = () => {
    const isRestored = restoreTaskStatus(task.path, task.status);
    if (isRestored) onUndo?.();
    return isRestored;
  };
  const undo = { label: 'Undo', run };
  const parent = taskParentOf.peek().get(task.path);
  const progress = parent === undefined ? undefined : projectProgress(parent);
  if (parent === undefined || !progress) return toast(`Completed "${task.title}"`, undo);
  const { done, total } = progress;
  const title = tasksByPath.peek().get(parent)?.title ?? '';
  return toast(`${Math.round((done * 100) / total)}% · ${done} of ${total} done`, undo, 'success', undefined, {
    title,
    progress,
  });
}

/** Toggles a task and answers what takes that back, and tells whether it did; null when nothing was written. */
function toggleWithUndo(task: TaskRecord): (() => boolean) | null {
  const { path, status, done, recurrence } = task;
  const before = currentFields(path, done ? ['status', 'completedDate'] : recurrence ? ['due', 'scheduled'] : []);
  const result = toggleTaskDone(path, { quiet: true });
  if (!result) return null;
  // A done task is put back as it was written: finished anew, it would get today's date, or repeat.
  return () => (done || restoreTaskStatus(path, status)) && writeTaskPatch(path, done || result.rolled ? before : {});
}

/** Finishes those of the tasks that are open; reopens them when all are done. */
export function toggleTasksDone(paths: readonly string[]): void {
  if (paths.length < 2) {
    for (const path of paths) toggleTaskDone(path);
    return;
  }
  const tasks = paths.flatMap((path) => tasksByPath.peek().get(path) ?? []).filter((task) => !isTicked(task));
  const open = tasks.filter((task) => !task.done);
  const targets = open.length > 0 ? open : tasks;
  const undos: (() => boolean)[] = [];
  const isComplete = batch(() =>
    targets.every((task) => {
      const undo = toggleWithUndo(task);
      if (undo) undos.push(undo);
      return undo !== null;
    }),
  );
  if (!isComplete || targets.length === 0) return;
  const run = () => batch(() => undos.map((undo) => undo()).every(Boolean));
  toast(`${open.length > 0 ? 'Completed' : 'Reopened'} ${targets.length} tasks`, { label: 'Undo', run });
}
