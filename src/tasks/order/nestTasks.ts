import { groupBy } from '../../shared/groupBy';
import type { TaskRecord } from '../../state/tasks/taskRecord';

/** A task with those of its subtasks that stand in the same group. */
export interface TaskTree {
  readonly task: TaskRecord;
  readonly children: readonly TaskTree[];
}

/** What stands at the top of a group: a task, or the subtasks of a parent that is somewhere else. */
export type TaskBranch = TaskTree | { readonly parent: string; readonly children: readonly TaskTree[] };

export interface TaskEntry {
  readonly task: TaskRecord;
  readonly depth: number;
  /** The last subtask of its parent. */
  readonly last: boolean;
  /** It hangs, at any depth, under a parent that is not in its group. */
  readonly orphan: boolean;
}

/** One line of a list: a task, or the name of the parent of the next ones. */
export type RowEntry = TaskEntry | { readonly parent: string };

export function isTaskEntry(entry: RowEntry): entry is TaskEntry {
  return 'task' in entry;
}

/** The tasks of a group under their parents, in the order given. Each stands once, also when parents form a ring. */
export function taskBranches(tasks: readonly TaskRecord[], parentOf: ReadonlyMap<string, string>): TaskBranch[] {
  const unplaced = new Set(tasks.map(({ path }) => path));
  const paths = new Set(unplaced);
  const childrenOf = groupBy(tasks, ({ path }) => parentOf.get(path));
  const treesOf = (siblings: readonly TaskRecord[] = []): TaskTree[] =>
    siblings
      .filter(({ path }) => unplaced.delete(path))
      .map((task) => ({ task, children: treesOf(childrenOf.get(task.path)) }));

  const branches: TaskBranch[] = [];
  for (const task of tasks) {
    const parent = parentOf.get(task.path);
    if (parent === undefined) branches.push(...treesOf([task]));
    else if (!paths.has(parent) && unplaced.has(task.path)) {
      branches.push({ parent, children: treesOf(childrenOf.get(parent)) });
    }
  }
  for (const task of unplaced.size > 0 ? tasks : []) branches.push(...treesOf([task]));
  return branches;
}

/** The lines of a group, with the depth of each task. */
export function nestTasks(tasks: readonly TaskRecord[], parentOf: ReadonlyMap<string, string>): RowEntry[] {
  if (parentOf.size === 0) return tasks.map((task) => ({ task, depth: 0, last: false, orphan: false }));
  const entries: RowEntry[] = [];
  const addChildren = (trees: readonly TaskTree[], depth: number, orphan: boolean) => {
    for (const tree of trees) {
      entries.push({ task: tree.task, depth, last: tree === trees.at(-1), orphan });
      addChildren(tree.children, depth + 1, orphan);
    }
  };
  for (const branch of taskBranches(tasks, parentOf)) {
    const orphan = 'parent' in branch;
    entries.push(orphan ? { parent: branch.parent } : { task: branch.task, depth: 0, last: false, orphan });
    addChildren(branch.children, 1, orphan);
  }
  return entries;
}
