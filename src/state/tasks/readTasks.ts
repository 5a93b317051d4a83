import { noteMetaBatch, readTaskPaths } from '../../bridge/indexLookups';
import type { TaskVocabulary } from '../../bridge/records/schema';
import type { NoteMeta } from '../../bridge/records/vault';
import { sameItems } from '../../shared/sameItems';
import { type TaskRecord, taskRecordFromMeta } from './taskRecord';

export type TaskMap = ReadonlyMap<string, TaskRecord>;

export interface TaskIndex {
  readonly tasks: TaskMap;
  /** The paths of the tasks as the host listed them. */
  readonly paths: readonly string[];
}

export const noTasks: TaskIndex = { tasks: new Map(), paths: [] };

/** What the note of each record held when it was read. */
const hashes = new WeakMap<TaskRecord, NoteMeta['hash']>();

type Metas = ReadonlyMap<string, NoteMeta | null | undefined>;

function readMetas(paths: readonly string[]): Metas {
  const metas = paths.length > 0 ? noteMetaBatch(paths) : [];
  return new Map(paths.map((path, index) => [path, metas[index]]));
}

/**
 * The tasks after some notes changed, or after any may have (null). Only those are read. The host isn't even asked for
 * its list when each is a task that was `edited` or holds what it held, as when the host tells of our own write.
 */
export function readTasks(
  known: TaskIndex,
  changed: ReadonlySet<string> | null,
  edited: ReadonlySet<string>,
  vocabulary: TaskVocabulary,
): TaskIndex {
  if (changed && [...changed].every((path) => known.tasks.has(path))) {
    const metas = readMetas([...changed]);
    const isStillTask = (path: string) => {
      const [task, meta] = [known.tasks.get(path), metas.get(path)];
      return task && meta && (edited.has(path) || hashes.get(task) === meta.hash);
    };
    if ([...changed].every(isStillTask)) return withMetas(known, known.paths, metas, vocabulary);
  }
  const paths = readTaskPaths();
  const stale = changed ? paths.filter((path) => changed.has(path) || !known.tasks.has(path)) : paths;
  return withMetas(known, paths, readMetas(stale), vocabulary);
}

function withMetas(known: TaskIndex, paths: readonly string[], metas: Metas, vocabulary: TaskVocabulary): TaskIndex {
  const read = new Map<string, TaskRecord | undefined>();
  for (const [path, meta] of metas) {
    const old = known.tasks.get(path);
    const task = meta ? keepSameTask(old, taskRecordFromMeta(meta, vocabulary)) : undefined;
    if (task && meta) hashes.set(task, meta.hash);
    if (task !== old) read.set(path, task);
  }
  if (read.size === 0 && sameItems(paths, known.paths)) return known;
  const tasks = new Map<string, TaskRecord>();
  for (const path of paths) {
    const task = read.has(path) ? read.get(path) : known.tasks.get(path);
    if (task) tasks.set(path, task);
  }
  return { tasks, paths };
}

function keepSameTask(old: TaskRecord | undefined, fresh: TaskRecord): TaskRecord {
  if (old?.mtimeMs !== fresh.mtimeMs) return fresh;
  const before = Object.values(old);
  const isSame = Object.values(fresh).every((value, index) =>
    Array.isArray(value) ? sameItems(value, before[index]) : value === before[index],
  );
  return isSame ? old : fresh;
}
