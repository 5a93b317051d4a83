/*
 * Picks the words that stand where a task list has no rows. Three causes are told apart in a fixed
 * order: a filter that hides everything comes first, then a list that is empty although tasks
 * exist, and last no tasks at all, which gets a hint on how to make one.
 */
import type { ComponentChildren } from 'preact';
import type { TaskList } from '../state/tasks/taskLists';

/**
 * Keyed by every kind of list, so a new kind without a text here fails the type check.
 */
const emptyTexts: Readonly<Record<TaskList['kind'], string>> = {
  inbox: 'Every open task has a date on it. That is the point of an inbox being empty.',
  today: 'Nothing is due or scheduled for today.',
  upcoming: 'Nothing ahead is dated. An undated task is in the Inbox.',
  flagged: 'Nothing is flagged. A flag marks what matters regardless of its date.',
  all: 'Every task in the vault is archived.',
  completed: 'Nothing is finished yet.',
  calendar: 'Nothing is dated.',
  matrix: 'No open tasks.',
  folder: 'No task in this folder.',
  saved: 'Nothing matches this view. Its filter is in the bar above.',
};

/** Why a list is empty. */
export function tasksEmptyText(list: TaskList, anyTasks: boolean, filtered: boolean): ComponentChildren {
  // Tested before anyTasks, since the text of the list's kind would be misleading while a filter
  // is what hides the tasks.
  if (filtered) return 'Every task here is filtered out. Clear the filter to see them again.';
  if (anyTasks) return emptyTexts[list.kind];
  return (
    <>
      A task is a note with <code class="orvu-mono">type: task</code>, or one tagged{' '}
      <code class="orvu-mono">#task</code>. Make one here, or convert a checkbox in any note.
    </>
  );
}
