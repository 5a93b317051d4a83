import { vaultStore } from '../../bridge/vaultStore';
import { dirName } from '../../shared/pathParts';
import { withFallback } from '../../shared/withFallback';
import { preferences } from '../settings/preferences';
import { allTasks } from './taskMap';
import type { TaskRecord } from './taskRecord';

/** What ids begin with in a folder: its own key, else that of the nearest folder above it. */
export function taskKeyForFolder(folder: string, taskKeys: Readonly<Record<string, string>>): string {
  const own = Object.hasOwn(taskKeys, folder) ? taskKeys[folder] : undefined;
  return own ?? (folder === '' ? 'TASK' : taskKeyForFolder(dirName(folder), taskKeys));
}

/** The next free id of a key, as "KEY-n": one above the highest number in use. */
export function nextTaskIdForKey(key: string, tasks: readonly Pick<TaskRecord, 'id'>[]): string {
  let highest = 0n;
  for (const { id } of tasks) {
    const digits = id?.startsWith(`${key}-`) ? id.slice(key.length + 1) : '';
    if (/^\d+$/.test(digits) && BigInt(digits) > highest) highest = BigInt(digits);
  }
  return `${key}-${highest + 1n}`;
}

const hasActivity = (id: string) => withFallback(() => vaultStore().activityRead(id).length > 0, false);

/** The id for a new task in a folder. That of a deleted task is passed over: its activity is still there. */
export function nextTaskId(folder: string): string {
  const key = taskKeyForFolder(folder, preferences.peek().taskKeys);
  let id = nextTaskIdForKey(key, allTasks.peek());
  while (hasActivity(id)) id = nextTaskIdForKey(key, [{ id }]);
  return id;
}
