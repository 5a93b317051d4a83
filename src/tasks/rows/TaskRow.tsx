/*
 * Draws a task as one option of a list, with its marks, title, chosen details and a menu.
 * Selection, cursor, depth and subtask count come in as props, while the shown fields, the line
 * count and the day are read from signals. The same menu opens from a right click, at the pointer,
 * and from the button at the end. `data-orvu-task` holds the path by which `taskRowIn` finds the
 * row again for scrolling and focus.
 */
import { classNames } from '../../shared/classNames';
import { IconButton } from '../../shared/controls/IconButton';
import { openMenu } from '../../shared/menu/menuState';
import { baseName } from '../../shared/pathParts';
import type { TaskField } from '../../state/settings/compoundPreferences';
import { preferences } from '../../state/settings/preferences';
import { statusGlyph } from '../../state/tasks/taskGlyphs';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { today } from '../../state/today';
import { TaskIdChip, TaskPriorityMark } from '../marks/Marks';
import { StatusButton } from '../marks/StatusButton';
import { underButton } from '../menuAnchor';
import { RepeatMark, TaskDateChip } from './TaskDateChip';
import { cardChips, FlagMark, HuedChips, type SubtaskCount, SubtasksMark } from './TaskMeta';
import { TaskTitle } from './TaskTitle';
import { taskMenuEntries } from './taskMenu';
import { selectOnPress } from './taskPointer';

interface TaskRowProps {
  readonly task: TaskRecord;
  /**
   * Depth 0 is a row that isn't nested. `data-depth` is written from 1 on and the inline `--depth`
   * only from 2 on, so a row at depth 1 has the attribute but no style.
   */
  readonly depth?: number;
  /** The last subtask of its parent, where the tree line ends. */
  readonly last?: boolean;
  /**
   * Counted by the caller. A total of 0 draws no mark, even with the field on.
   */
  readonly subtasks?: SubtaskCount | undefined;
  readonly selected?: boolean;
  /**
   * The row with the cursor gets `tabIndex` 0 and the others -1, so Tab stops at that row while
   * the rest can still take focus from code.
   */
  readonly cursor?: boolean;
}

/** A task in a list. It reads signals, and so is drawn again only when they or its props change. */
export function TaskRow({ task, depth = 0, last = false, subtasks, selected = false, cursor = false }: TaskRowProps) {
  const { taskRowFields, taskRowLines } = preferences.value;
  const isCancelled = statusGlyph(task.status, taskVocabularyCached()).kind === 'cancelled';
  // Called anew at each opening, so the menu has the day of that moment; `peek` reads it without a
  // subscription.
  const entries = () => taskMenuEntries(task, today.peek(), taskVocabularyCached(), { inPlace: true });
  const onContextMenu = (event: MouseEvent) => {
    // Leaves the event alone if something inside the row has handled it, or if it came from a text
    // field, which keeps the browser's own menu.
    if (event.defaultPrevented || event.target instanceof HTMLInputElement) return;
    event.preventDefault();
    openMenu({ x: event.clientX, y: event.clientY }, entries());
  };
  return (
    <div
      class={classNames(
        'orvu-task-row',
        task.done && 'is-done',
        isCancelled && 'is-cancelled',
        selected && 'is-selected',
      )}
      role="option"
      aria-selected={selected}
      tabIndex={cursor ? 0 : -1}
      data-orvu-task={task.path}
      data-lines={taskRowLines === 2 ? '2' : undefined}
      data-cursor={cursor ? 'true' : undefined}
      data-depth={depth > 0 ? depth : undefined}
      data-last={depth > 0 && last ? 'true' : undefined}
      style={depth > 1 ? { '--depth': depth } : undefined}
      onContextMenu={onContextMenu}
      {...selectOnPress(task.path)}
    >
      <TaskPriorityMark task={task} />
      <TaskIdChip task={task} />
      <StatusButton task={task} />
      <TaskTitle task={task} peeks />
      <RowMeta task={task} fields={taskRowFields} subtasks={subtasks} />
      <span class="orvu-task-acts">
        <IconButton icon="ellipsis" label="More" onClick={(click) => openMenu(underButton(click), entries())} />
      </span>
    </div>
  );
}

/**
 * Unlike a card's foot, this can show both dates. A scheduled date also appears with only 'due'
 * on, if the task has no due date. Only the first project is passed to `cardChips`: context a,
 * projects p and q and group g give a, p, g, where all projects would have pushed g past the limit
 * of three.
 */
function RowMeta({ task, fields, subtasks }: TaskRowProps & { readonly fields: readonly TaskField[] }) {
  const shows = (field: TaskField) => fields.includes(field);
  return (
    <span class="orvu-task-meta">
      {shows('subtasks') && subtasks && subtasks.total > 0 && <SubtasksMark {...subtasks} />}
      {shows('flag') && task.flagged && <FlagMark />}
      {shows('repeat') && <RepeatMark task={task} />}
      <HuedChips labels={cardChips(task, fields, task.projects.slice(0, 1))} />
      {shows('folder') && task.folder !== '' && <span class="orvu-task-folder">{baseName(task.folder)}</span>}
      {shows('due') && <TaskDateChip when={task.due} kind="due" today={today.value} />}
      {(shows('scheduled') || (shows('due') && task.due === null)) && (
        <TaskDateChip when={task.scheduled} kind="scheduled" today={today.value} />
      )}
    </span>
  );
}
