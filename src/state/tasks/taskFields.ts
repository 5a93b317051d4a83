/**
 * Changes of a task's properties. Each is an action of the user: a refusal is a toast, never an exception, and the
 * answer says whether all was written.
 */

import { batch } from '@preact/signals';
import { frontmatterText } from '../../bridge/frontmatterValues';
import { errorText, frontmatterErrorReason } from '../../bridge/hostErrors';
import { noteMeta } from '../../bridge/indexLookups';
import type { PropertyValue } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import { type IsoDate, isRealDay } from '../../shared/dates/days';
import { toast, toastError } from '../../shared/toast/toast';
import { withFallback } from '../../shared/withFallback';
import { bumpTaskRevision, tasksByPath } from './taskMap';

/** Values by key; null and undefined remove the key. */
export type TaskPatch = Readonly<Record<string, PropertyValue | undefined>>;

let dismissRefusal: (() => void) | undefined;

/** Takes back the refusal of the last try: once a change is done, it must not look like its own. */
export const dismissTaskRefusal = () => dismissRefusal?.();

/**
 * Runs writes to fields of these tasks and has them read again, once. Null, after a toast, when the host refused one.
 */
export function changeTasks<T>(paths: readonly string[], write: () => T): T | null {
  return batch(() => {
    try {
      return write();
    } catch (error) {
      dismissRefusal = toastError(`Could not change the task: ${frontmatterErrorReason(errorText(error))}`);
      return null;
    } finally {
      bumpTaskRevision(paths, { stayTasks: true });
    }
  });
}

function writeField(path: string, key: string, value: PropertyValue): void {
  const hasDate = (key === 'due' || key === 'scheduled') && tasksByPath.peek().get(path)?.[key];
  // A task that gets another day keeps its hour.
  if (hasDate && typeof value === 'string' && isRealDay(value)) vaultStore().setDateProp(path, key, value, null);
  else vaultStore().propSet(path, key, value);
}

/** Stops at the first write that is refused. */
function patchTasks(paths: readonly string[], patch: TaskPatch): boolean {
  const outcome = changeTasks(paths, () => {
    for (const path of paths) for (const [key, value] of Object.entries(patch)) writeField(path, key, value ?? null);
  });
  return outcome !== null;
}

export function writeTaskPatch(path: string, patch: TaskPatch): boolean {
  return patchTasks([path], patch);
}

export function setTaskField(path: string, key: string, value: PropertyValue): boolean {
  return writeTaskPatch(path, { [key]: value });
}

export function setTaskFlagged(path: string, flagged: boolean): boolean {
  return writeTaskPatch(path, { flagged });
}

export function setTaskPriority(path: string, priority: string | null): boolean {
  return writeTaskPatch(path, { priority });
}

export function setTaskRecurrence(path: string, recurrence: string | null): boolean {
  return writeTaskPatch(path, { recurrence });
}

export function setTaskArchived(path: string, archived: boolean): boolean {
  return archiveTasks([path], archived);
}

/** Puts a task into a group. A blank one is none. */
export function setTaskGroup(path: string, group: string | null): boolean {
  return writeTaskPatch(path, { group: group?.trim() || null });
}

/** A property as it is written now, time of day included, for an undo. Lists and missing keys give null. */
function currentFieldValue(path: string, key: string): string | boolean | null {
  const value = withFallback(() => noteMeta(path), null)?.frontmatter[key];
  if (value?.t === 'bool') return value.v;
  return value?.t === 'number' ? String(value.v) : frontmatterText(value);
}

/** The patch that would put these properties back as they are now. */
export function currentFields(path: string, keys: readonly string[]): TaskPatch {
  return Object.fromEntries(keys.map((key) => [key, currentFieldValue(path, key)]));
}

/**
 * Makes one change to some tasks. For more than one it says so: "Flagged 3 tasks", and of one what takes it out of sight or
 * empties it. That can be taken back.
 */
function bulkTaskEdit(paths: readonly string[], verb: string, patch: TaskPatch, tellsOfOne = false): boolean {
  const before = paths.map((path) => [path, currentFields(path, Object.keys(patch))] as const);
  const [first] = paths;
  if (first === undefined || !patchTasks(paths, patch)) return false;
  const undo = () => batch(() => before.map(([path, fields]) => writeTaskPatch(path, fields)).every(Boolean));
  const what = paths.length > 1 ? `${paths.length} tasks` : `"${tasksByPath.peek().get(first)?.title ?? first}"`;
  if (paths.length > 1 || tellsOfOne) toast(`${verb} ${what}`, { label: 'Undo', run: undo });
  return true;
}

export function setTasksDate(paths: readonly string[], key: 'due' | 'scheduled', date: IsoDate | null): boolean {
  const isCleared = date === null;
  return bulkTaskEdit(paths, isCleared ? 'Cleared the date on' : 'Dated', { [key]: date }, isCleared);
}

export function flagTasks(paths: readonly string[], flagged: boolean): boolean {
  return bulkTaskEdit(paths, flagged ? 'Flagged' : 'Unflagged', { flagged });
}

export function archiveTasks(paths: readonly string[], archived: boolean): boolean {
  return bulkTaskEdit(paths, archived ? 'Archived' : 'Unarchived', { archived: archived || null }, true);
}
