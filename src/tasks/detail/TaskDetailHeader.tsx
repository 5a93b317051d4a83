/*
 * Draws the bar above a task's detail: a crumb of where the task belongs, its place among its
 * neighbours, and buttons to step, open the note, show the menu and close. The place is worked out
 * anew on each render from the list behind the detail. The buttons and the heading's keys go
 * through the same functions of `detailKeys`, so both ways of stepping follow the same order.
 */
import { IconButton } from '../../shared/controls/IconButton';
import { Icon } from '../../shared/icons/Icon';
import { openMenu } from '../../shared/menu/menuState';
import { baseName } from '../../shared/pathParts';
import { taskParentOf, tasksByPath } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { today } from '../../state/today';
import { TaskIdChip } from '../marks/Marks';
import { underButton } from '../menuAnchor';
import { taskMenuEntries } from '../rows/taskMenu';
import { openTaskAsPage, stepTaskDetail, taskDetailKeys } from './detailKeys';
import { closeTaskSheet, detailOrder } from './openTaskDetail';

/** Where a task belongs: its folder, its parent and, when asked for, its id. */
function TaskCrumb({ task, id = false }: { readonly task: TaskRecord; readonly id?: boolean }) {
  // A task without a parent in the map gets no parent part, and the crumb then ends at the folder.
  const parent = tasksByPath.value.get(taskParentOf.value.get(task.path) ?? '');
  // Both conditions count: a caller that doesn't ask for the id never sees it, and one that asks
  // gets no dangling chevron when the task has none.
  const showsId = id && task.id !== null;
  return (
    <>
      <bdi>{baseName(task.folder) || 'Vault'}</bdi>
      {parent && <Icon name="chevron-right" size={12} />}
      {parent && <bdi>{parent.title}</bdi>}
      {showsId && <Icon name="chevron-right" size={12} />}
      {showsId && <TaskIdChip task={task} />}
    </>
  );
}

/** The head of the detail: where the task is, and the ways to its neighbours, its note and its menu. */
export function TaskDetailHeader({ path }: { readonly path: string }) {
  // May be undefined when the map has no task at this path. The head is still drawn then, with a
  // plain 'Vault' and the menu button disabled, so the detail can be closed.
  const task = tasksByPath.value.get(path);
  const order = detailOrder(path);
  // Is -1 when the list can't place the task, as `detailOrder` then gives an empty list. The
  // counter is hidden and both step buttons are disabled. For the third of seven tasks the index
  // is 2, and the counter reads "3 / 7".
  const index = order.indexOf(path);
  return (
    <div class="orvu-task-detail-head">
      <h2 class="orvu-task-crumb" tabIndex={-1} data-orvu-focus onKeyDown={(event) => taskDetailKeys(path, event)}>
        {task ? <TaskCrumb task={task} /> : 'Vault'}
      </h2>
      <span class="orvu-spacer" />
      {index >= 0 && <span class="orvu-tnum">{`${index + 1} / ${order.length}`}</span>}
      <IconButton
        icon="chevron-up"
        label="Previous task"
        title="Previous task (↑)"
        disabled={index <= 0}
        onClick={() => stepTaskDetail(path, -1)}
      />
      <IconButton
        icon="chevron-down"
        label="Next task"
        title="Next task (↓)"
        disabled={index < 0 || index === order.length - 1}
        onClick={() => stepTaskDetail(path, 1)}
      />
      <button
        type="button"
        class="orvu-btn mod-ghost mod-sm"
        title="Open as page (Enter)"
        aria-label="Open as page"
        onClick={() => openTaskAsPage(path)}
      >
        <Icon name="maximize-2" size={14} />
        <span>Open</span>
      </button>
      <IconButton
        icon="ellipsis"
        label="More"
        disabled={!task}
        onClick={(click) =>
          task && openMenu(underButton(click), taskMenuEntries(task, today.peek(), taskVocabularyCached()))
        }
      />
      <IconButton icon="x" label="Close" onClick={closeTaskSheet} />
    </div>
  );
}
