/*
 * Draws a task as a draggable card with a top line, a title and a foot of optional details. The
 * card carries its path twice: in `data-orvu-task`, by which `taskRowIn` finds it, and in the drag
 * data, for whatever takes the drop. Moves to other places reach its menu through the `CardMoves`
 * context, which gives no entries unless a provider sets it. The foot follows the preferred card
 * fields and vanishes when none of them has anything to show.
 */
import { createContext } from 'preact';
import { useContext, useState } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { IconButton } from '../../shared/controls/IconButton';
import type { IsoDate } from '../../shared/dates/days';
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { baseName } from '../../shared/pathParts';
import type { TaskField } from '../../state/settings/compoundPreferences';
import { preferences } from '../../state/settings/preferences';
import { statusGlyph, taskPriorityLevel } from '../../state/tasks/taskGlyphs';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { TaskIdChip, TaskPriorityMark } from '../marks/Marks';
import { StatusButton } from '../marks/StatusButton';
import { underButton } from '../menuAnchor';
import { selectedTaskPaths } from '../view/selection';
import { subtaskCount } from './subtaskCount';
import { RepeatMark, TaskDateChip, taskWhenClass } from './TaskDateChip';
import { cardChips, FlagMark, HuedChips, SubtasksMark } from './TaskMeta';
import { TaskTitle } from './TaskTitle';
import { taskDragMime } from './taskDrag';
import { taskMenuEntries } from './taskMenu';

/** The entries that move a card to another column or quadrant. They lead its menu, since a finger starts no drag. */
export const CardMoves = createContext<(path: string) => readonly MenuEntry[]>(() => []);

interface TaskCardProps {
  readonly task: TaskRecord;
  readonly today: IsoDate;
  /** A subtask under its parent's card: it shows no chips. */
  readonly child?: boolean;
}

/** A task on the board or in the matrix. */
export function TaskCard({ task, today, child = false }: TaskCardProps) {
  // This only switches a class. The browser fires `dragend` for a cancelled drag too, so the class
  // is cleared then as well.
  const [isDragging, setDragging] = useState(false);
  const movesOf = useContext(CardMoves);
  const vocabulary = taskVocabularyCached();
  const openActions = (click: MouseEvent) => {
    // Keeps the press on the button from also counting as a click on whatever holds the card.
    click.stopPropagation();
    // Passed to `openMenu` as a function, so the entries are built when it is called, not at the
    // click.
    const entries = () => [...movesOf(task.path), ...taskMenuEntries(task, today, vocabulary, { inPlace: true })];
    openMenu(underButton(click), entries, { align: 'end' });
  };
  const startDrag = ({ dataTransfer }: DragEvent) => {
    // The DOM types allow a drag event without a data transfer; with nowhere to put the path, the
    // card isn't marked as dragged.
    if (!dataTransfer) return;
    dataTransfer.setData(taskDragMime, task.path);
    dataTransfer.effectAllowed = 'move';
    setDragging(true);
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its menu does what dragging does
    <div
      class={classNames(
        'orvu-card mod-board',
        child && 'mod-child',
        task.done && 'is-done',
        selectedTaskPaths.value.has(task.path) && 'is-selected',
        isDragging && 'is-dragging',
      )}
      data-when={taskWhenClass(task, today)}
      data-kind={statusGlyph(task.status, vocabulary).kind}
      data-orvu-task={task.path}
      draggable
      onDragStart={startDrag}
      onDragEnd={() => setDragging(false)}
    >
      <div class="orvu-card-top">
        {task.id === null ? <span class="orvu-task-folder">{baseName(task.folder)}</span> : <TaskIdChip task={task} />}
        <span class="orvu-spacer" />
        <StatusButton task={task} />
        {taskPriorityLevel(task, vocabulary) !== 0 && <TaskPriorityMark task={task} />}
        <IconButton icon="ellipsis" label="Task actions" onClick={openActions} />
      </div>
      <TaskTitle task={task} class="orvu-card-title" />
      <CardFoot task={task} today={today} child={child} />
    </div>
  );
}

/**
 * Works out each part first, so that an empty foot can be left out whole, its spacer included.
 */
function CardFoot({ task, today, child }: TaskCardProps) {
  const fields = preferences.value.taskCardFields;
  const shows = (field: TaskField) => fields.includes(field);
  const chips = child ? [] : cardChips(task, fields);
  // With the field off, the count isn't worked out at all.
  const subtasks = shows('subtasks') ? subtaskCount(task.path) : undefined;
  const isFlagged = shows('flag') && task.flagged;
  // A card shows one date at most, and the due date wins. With both fields on and both dates set,
  // `kind` is 'due'. With only 'due' on and no due date, `kind` falls to 'scheduled', so the
  // scheduled date stands in for it. With only 'scheduled' on, a due date is passed over.
  const kind = shows('due') && task.due !== null ? 'due' : 'scheduled';
  const when = shows('due') || shows('scheduled') ? task[kind] : null;
  const repeats = shows('repeat') && task.recurrence !== null;
  // The count is an object or undefined, so 0 of 3 finished still keeps the foot.
  if (chips.length === 0 && !subtasks && !isFlagged && when === null && !repeats) return null;
  return (
    <div class="orvu-card-foot">
      <HuedChips labels={chips} />
      <span class="orvu-spacer" />
      {subtasks && <SubtasksMark {...subtasks} />}
      {isFlagged && <FlagMark />}
      <TaskDateChip when={when} kind={kind} today={today} />
      {repeats && <RepeatMark task={task} />}
    </div>
  );
}
