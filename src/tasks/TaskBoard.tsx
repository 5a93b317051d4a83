/*
 * Draws groups of tasks as columns of cards and lets a card change its group by a drag or by a
 * menu. Both ways end in moveCard, which writes the column's value into the task. No card is
 * shifted here: it changes column when new groups come in as props. A column is cut short twice,
 * by a limit on its rows that the board holds and by a growing count of its cards that the column
 * holds.
 */
import { useCallback, useRef, useState } from 'preact/hooks';
import { classNames } from '../shared/classNames';
import { IconButton } from '../shared/controls/IconButton';
import { TextButton } from '../shared/controls/TextButton';
import { columnCardsInSight, ListEnd, useGrowingCount } from '../shared/growingList';
import { Icon } from '../shared/icons/Icon';
import { type MenuEntry, openMenu } from '../shared/menu/menuState';
import { chipHue } from '../shared/text/textHues';
import { toastError } from '../shared/toast/toast';
import { preferences } from '../state/settings/preferences';
import type { TaskGrouping } from '../state/settings/taskViewSettings';
import { statusGlyph } from '../state/tasks/taskGlyphs';
import type { TaskList } from '../state/tasks/taskLists';
import { taskVocabularyCached } from '../state/tasks/taskVocabulary';
import { today } from '../state/today';
import { groupName, isStatusGroup } from './GroupHeading';
import { hideEmptyColumnsItem } from './hideEmptyColumnsItem';
import { StatusMark } from './marks/Marks';
import { underButton } from './menuAnchor';
import { canDropIntoGroup, type TaskGroup } from './order/dateGroups';
import type { ComposerProps } from './quickAdd/composer';
import { TaskAdd } from './quickAdd/TaskAdd';
import { CardMoves } from './rows/TaskCard';
import { boardCards } from './rows/TaskCardTree';
import { useTaskDrop } from './rows/taskDrag';
import { columnPatch, setTaskColumnValue } from './view/setTaskColumnValue';

/** Cards of a column that are shown until all are asked for. */
const boardColumnPageSize = 200;

/**
 * Groupings whose columns get a dot coloured by their label. With the others the dot stays plain,
 * and a status group has its own mark instead.
 */
const huedGroupings: readonly TaskGrouping[] = ['priority', 'group', 'project'];

interface TaskBoardProps extends ComposerProps {
  readonly groups: readonly TaskGroup[];
  readonly by: TaskGrouping;
  readonly view: TaskList;
  /** The path of the task that was made last here: its card is drawn, wherever it stands. */
  readonly added: string | null;
}

/**
 * The write is tried first. The toast needs both a refused write and a group that takes no drops,
 * so a refusal from a droppable group brings no toast from here.
 */
function moveCard(path: string, by: TaskGrouping, columnId: string): void {
  if (!setTaskColumnValue(path, by, columnId) && !canDropIntoGroup(by, columnId)) {
    toastError('Group by status, priority or group to move a card');
  }
}

/**
 * Leaves out the groups that take no drops and those that already hold the task: of three
 * droppable columns, a card standing in one is offered the other two. With no group left the
 * result is empty, so neither a bare submenu nor a lone separator is added.
 */
function moveEntries({ groups, by }: Pick<TaskBoardProps, 'groups' | 'by'>, path: string): MenuEntry[] {
  const items = groups
    .filter(({ id, rows }) => canDropIntoGroup(by, id) && !rows.some((task) => task.path === path))
    .map((group) => ({ label: groupName(group, by), run: () => moveCard(path, by, group.id) }));
  return items.length > 0 ? [{ label: 'Move to', icon: 'move-right', items }, 'sep'] : [];
}

/** The groups of a list as columns of cards. Moving a card writes the column's value into its task. */
export function TaskBoard(props: TaskBoardProps) {
  const { groups, composer, ...column } = props;
  // Ids of the columns that were asked to show all their rows. They are forgotten when the board
  // is unmounted.
  const [whole, setWhole] = useState<readonly string[]>([]);
  // One function for the life of the board: a new one would draw every card again.
  const latest = useRef(props);
  // Set at each render, so that the unchanging movesOf still finds the current groups and grouping
  // when it is called.
  latest.current = props;
  const movesOf = useCallback((path: string) => moveEntries(latest.current, path), []);
  // Filtered before the columns are drawn, so the index given to columnCardsInSight counts only
  // the columns that are shown.
  const columns = preferences.value.taskBoardHideEmpty ? groups.filter(({ rows }) => rows.length > 0) : groups;
  return (
    <CardMoves.Provider value={movesOf}>
      <div class="orvu-board">
        {columns.map((group, index) => (
          <BoardColumn
            key={group.id}
            {...column}
            group={group}
            inSight={columnCardsInSight(index)}
            limit={whole.includes(group.id) ? group.rows.length : boardColumnPageSize}
            onShowAll={() => setWhole([...whole, group.id])}
            isComposing={composer?.group === group.id}
          />
        ))}
      </div>
    </CardMoves.Provider>
  );
}

interface BoardColumnProps extends Omit<TaskBoardProps, 'groups' | 'composer'> {
  readonly group: TaskGroup;
  /** How many of its cards are in sight as the board opens. */
  readonly inSight: number;
  /**
   * Counted in rows of the group, before they are made into cards.
   */
  readonly limit: number;
  readonly onShowAll: () => void;
  readonly isComposing: boolean;
}

function BoardColumn(props: BoardColumnProps) {
  const { group, inSight, by, view, added, limit, onShowAll, isComposing, onCompose, onClose } = props;
  const { id, rows } = group;
  // The second number is how many rows from the top reach the added task: 8 for one at index 7,
  // and 0 when it isn't in this column, since findIndex then gives -1.
  const { count, grow } = useGrowingCount(inSight, rows.findIndex(({ path }) => path === added) + 1);
  // With 450 rows and a limit of 200, only the first 200 are made into cards. The count grows
  // through those, and only then does the button for all 450 take the place of the list's end.
  const cards = boardCards(rows.slice(0, limit), today.value);
  const name = groupName(group, by);
  const droppable = canDropIntoGroup(by, id);
  const { isOver, handlers } = useTaskDrop(droppable, (path) => moveCard(path, by, id));
  // Shared by the menu and the button under the heading, both of which are there only for a
  // droppable column.
  const newTask = { label: `New task in ${name}`, icon: 'plus', run: () => onCompose(id) };
  const openOptions = (click: MouseEvent) =>
    openMenu(underButton(click), [...(droppable ? [newTask] : []), hideEmptyColumnsItem()], { align: 'end' });
  return (
    <section class={classNames('orvu-board-col mod-tasks', isOver && 'is-drop')} aria-label={name} {...handlers}>
      <div class="orvu-board-head">
        <ColumnMark group={group} by={by} />
        <bdi class="orvu-board-name">{name}</bdi>
        <span class="orvu-tnum">{rows.length}</span>
        <span class="orvu-spacer" />
        <IconButton icon="ellipsis" label={`${name} options`} onClick={openOptions} />
      </div>
      {droppable && (
        <button type="button" class="orvu-board-add" title={newTask.label} onClick={newTask.run}>
          <Icon name="plus" size={14} />
          Add task
        </button>
      )}
      <div class="orvu-board-body">
        {isComposing && <TaskAdd view={view} variant="card" fillIn={() => columnPatch(by, id)} onClose={onClose} />}
        {cards.slice(0, count)}
        {cards.length > count && <ListEnd key={count} onNear={grow} />}
        {cards.length <= count && rows.length > limit && (
          <TextButton label={`Show all ${rows.length}`} mods="mod-ghost" onClick={onShowAll} />
        )}
      </div>
    </section>
  );
}

function ColumnMark({ group, by }: Pick<BoardColumnProps, 'group' | 'by'>) {
  if (isStatusGroup(group, by)) return <StatusMark glyph={statusGlyph(group.id, taskVocabularyCached())} />;
  // A group without a label has nothing to take a hue from, so it keeps the plain dot.
  const isHued = huedGroupings.includes(by) && group.label !== '';
  return <span class="orvu-board-dot" style={isHued ? { '--h': chipHue(group.label) } : undefined} />;
}
