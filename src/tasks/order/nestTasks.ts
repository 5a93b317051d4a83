import type { TaskRecord } from '../../state/tasks/taskRecord';

export interface NestedTask {
  readonly task: TaskRecord;
  /** 0 for a task whose parent isn't among the rows. */
  readonly depth: number;
}

/**
 * The rows with each subtask below its parent, at any depth, and otherwise in their order. Each is there exactly once:
 * of tasks that name each other in a ring, the first stands at depth 0, after all other rows.
 */
export function nestTasks(rows: readonly TaskRecord[], parentOf: ReadonlyMap<string, string>): NestedTask[] {
  const children = new Map<string | undefined, TaskRecord[]>(rows.map((task) => [task.path, []]));
  const roots: TaskRecord[] = [];
  for (const task of rows) (children.get(parentOf.get(task.path)) ?? roots).push(task);

  const nested: NestedTask[] = [];
  const waiting = [...roots, ...rows].map((task) => ({ task, depth: 0 })).reverse();
  for (let row = waiting.pop(); row && nested.length < rows.length; row = waiting.pop()) {
    const below = children.get(row.task.path);
    if (!below) continue;
    children.delete(row.task.path);
    nested.push(row);
    for (const task of below.reverse()) waiting.push({ task, depth: row.depth + 1 });
  }
  return nested;
}
