/** Finishing and reopening tasks. As in `taskFields`, a refusal is a toast; the answer is null then. */

import { batch } from '@preact/signals';
import type { StatusChangeResult } from '../../bridge/records/tasks';
import { vaultStore } from '../../bridge/vaultStore';
import { todayIso } from '../../shared/dates/days';
import { currentToast, dismissToast, type Toast, toast } from '../../shared/toast/toast';
import { holdTaskRow } from './heldTasks';
import { changeTasks, currentFields, type TaskPatch, writeTaskPatch } from './taskFields';
import { projectProgress, taskParentOf, tasksByPath } from './taskMap';
import type { TaskRecord } from './taskRecord';
import { initialStatus, taskVocabularyCached } from './taskVocabulary';

const doubleTapMs = 350;

/** What a repeating task had, and when it was moved on. */
interface Rolled {
  readonly before: TaskPatch;
  readonly at: number;
}

/** The task whose change was told last. */
let told: { readonly path: string; readonly toast: Toast | null; readonly rolled?: Rolled } | null = null;

/** Only while the toast is in sight: a second tap on the task belongs to the first. */
const toldOf = (path: string) => (told?.path === path && told.toast === currentToast.peek() ? told : null);

/** The host keeps `completedDate`, and moves a repeating task on instead of finishing it. */
export function setTaskStatusOf(
  path: string,
  status: string,
  { hold = true }: { readonly hold?: boolean } = {},
): StatusChangeResult | null {
  const repeats = tasksByPath.peek().get(path)?.recurrence !== null;
  const earlier = toldOf(path);
  const before =
    earlier?.rolled?.before ?? (repeats ? currentFields(path, ['status', 'completedDate', 'due', 'scheduled']) : {});
  const result = changeTasks([path], () => {
    if (hold) holdTaskRow(path);
    return vaultStore().setTaskStatus(path, status, todayIso());
  });
  if (result?.rolled) {
    const { recurrence, due, scheduled } = result.rolled;
    const undo = { label: 'Undo', run: () => writeTaskPatch(path, before) };
    toast(`Repeats ${recurrence} — next ${due ?? scheduled ?? ''}`.trim(), undo);
    told = { path, toast: currentToast.peek(), rolled: { before, at: performance.now() } };
  } else if (earlier && result && !result.done) dismissToast();
  return result;
}

function clearTaskStatus(path: string): boolean {
  return writeTaskPatch(path, { status: null, completedDate: null });
}

/** Gives a task the status that it had, which may be none. */
function restoreTaskStatus(path: string, status: string | null): boolean {
  return status === null ? clearTaskStatus(path) : setTaskStatusOf(path, status) !== null;
}

/** Undefined in a vault that has no word for it. */
function oppositeStatus(isDone: boolean): string | undefined {
  const vocabulary = taskVocabularyCached();
  return isDone ? initialStatus(vocabulary) : vocabulary.completed[0];
}

/** Finishes an open task, with a toast that takes it back, or reopens a done one. Null when nothing was written. */
export function toggleTaskDone(
  path: string,
  { quiet = false, onUndo }: { readonly quiet?: boolean; readonly onUndo?: () => void } = {},
): StatusChangeResult | null {
  // It is open again at once, and a double tap would skip a day.
  if (performance.now() - (toldOf(path)?.rolled?.at ?? -Infinity) < doubleTapMs) return null;
  const task = tasksByPath.peek().get(path);
  const status = oppositeStatus(task?.done ?? false);
  const result = status === undefined ? null : setTaskStatusOf(path, status);
  if (!quiet && task && !task.done && result?.done) {
    completionToast(task, onUndo);
    told = { path, toast: currentToast.peek() };
  }
  return result;
}

/** Tells that a task is finished, or how far its parent has come by that. `task` is the record from before. */
function completionToast(task: TaskRecord, onUndo?: () => void): void {
  const run = () => {
    if (restoreTaskStatus(task.path, task.status)) onUndo?.();
  };
  const undo = { label: 'Undo', run };
  const parent = taskParentOf.peek().get(task.path);
  const progress = parent === undefined ? undefined : projectProgress(parent);
  if (parent === undefined || !progress) {
    toast(`Completed "${task.title}"`, undo);
    return;
  }
  const { done, total } = progress;
  const title = tasksByPath.peek().get(parent)?.title ?? '';
  toast(`${Math.round((done * 100) / total)}% · ${done} of ${total} done`, undo, 'success', undefined, {
    title,
    progress,
  });
}

/** Toggles a task and answers what takes that back; null when nothing was written. */
function toggleWithUndo(task: TaskRecord): (() => void) | null {
  const { path, status, done, recurrence } = task;
  const before = currentFields(path, done ? ['status', 'completedDate'] : recurrence ? ['due', 'scheduled'] : []);
  const result = toggleTaskDone(path, { quiet: true });
  if (!result) return null;
  return () => {
    // A done task is put back as it was written: finished anew, it would get today's date, or repeat.
    if (!done) restoreTaskStatus(path, status);
    if (done || result.rolled) writeTaskPatch(path, before);
  };
}

/** Finishes those of the tasks that are open; reopens them when all are done. */
export function toggleTasksDone(paths: readonly string[]): void {
  if (paths.length < 2) {
    for (const path of paths) toggleTaskDone(path);
    return;
  }
  const tasks = paths.flatMap((path) => tasksByPath.peek().get(path) ?? []);
  const open = tasks.filter((task) => !task.done);
  const targets = open.length > 0 ? open : tasks;
  const undos: (() => void)[] = [];
  const isComplete = batch(() =>
    targets.every((task) => {
      const undo = toggleWithUndo(task);
      if (undo) undos.push(undo);
      return undo !== null;
    }),
  );
  if (!isComplete || targets.length === 0) return;
  const run = () =>
    batch(() => {
      for (const undo of undos) undo();
    });
  toast(`${open.length > 0 ? 'Completed' : 'Reopened'} ${targets.length} tasks`, { label: 'Undo', run });
}
