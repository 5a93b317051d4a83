/*
 * Turns the flat tasks of a column into nested cards. `boardCards` has `taskBranches` group them,
 * then draws each branch either as a tree of cards or, when it has a `parent` path instead of a
 * task, as loose subtasks under a line for that parent. `TaskCardTree` and `ChildCards` call each
 * other, so nesting goes as deep as the tree does.
 */
import type { VNode } from 'preact';
import type { IsoDate } from '../../shared/dates/days';
import { preferences } from '../../state/settings/preferences';
import { taskChildrenOf, taskParentOf } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { type TaskTree, taskBranches } from '../order/nestTasks';
import { ParentContext } from './ParentContext';
import { TaskCard } from './TaskCard';

interface TreeProps {
  readonly tree: TaskTree;
  readonly today: IsoDate;
  readonly child?: boolean;
}

/** A card, and under it those of its subtasks, in the order that they have in its detail. */
function TaskCardTree({ tree, today, child = false }: TreeProps) {
  return (
    <>
      <TaskCard task={tree.task} today={today} child={child} />
      {tree.children.length > 0 && <ChildCards kids={inOwnOrder(tree)} today={today} />}
    </>
  );
}

/**
 * Takes the order from `taskChildrenOf`, not from the column's sorting. Children b, a with a
 * stored order of a, x, b come out as a, b: x isn't in this tree, and its empty array vanishes in
 * `flatMap`. A child that the stored order lacks isn't drawn.
 */
function inOwnOrder({ task, children }: TaskTree): TaskTree[] {
  const byPath = new Map(children.map((tree) => [tree.task.path, tree]));
  return (taskChildrenOf.value.get(task.path) ?? []).flatMap((path) => byPath.get(path) ?? []);
}

interface KidsProps {
  readonly kids: readonly TaskTree[];
  readonly today: IsoDate;
}

function ChildCards({ kids, today }: KidsProps) {
  return (
    <div class="orvu-card-children">
      {kids.map((tree) => (
        <TaskCardTree key={tree.task.path} tree={tree} today={today} child />
      ))}
    </div>
  );
}

/** Subtasks whose parent is in another column, under one line that names it. */
function ParentContextCards({ parent, ...kids }: KidsProps & { readonly parent: string }) {
  return (
    <>
      <ParentContext path={parent} over="cards" />
      <ChildCards {...kids} />
    </>
  );
}

/** The cards of one column. */
export function boardCards(tasks: readonly TaskRecord[], today: IsoDate): VNode[] {
  // With nesting off, the empty map gives no task a parent.
  const parentOf = preferences.value.taskNestSubtasks ? taskParentOf.value : new Map<string, string>();
  return taskBranches(tasks, parentOf).map((branch) =>
    'parent' in branch ? (
      <ParentContextCards key={`ctx:${branch.parent}`} parent={branch.parent} kids={branch.children} today={today} />
    ) : (
      <TaskCardTree key={branch.task.path} tree={branch} today={today} />
    ),
  );
}
