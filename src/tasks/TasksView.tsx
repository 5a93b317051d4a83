/*
 * Shows one list of tasks in the layout its settings name, with a toolbar above it and a line for
 * a new task. ListScreen parses the list's key, gets the rows and hands them on with its callbacks
 * as one set of LayoutProps. The list and the table draw the groups as they come, the board and
 * the timeline group open and finished tasks together, the matrix takes tasks without groups, and
 * the calendar draws dated notes instead. ListScreen also publishes the order of the visible
 * tasks, and takes it back when it is left.
 */
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import { CalendarBody } from '../calendar/grid/CalendarBody';
import { datedNotesSource } from '../calendar/itemSources';
import { NoticeBlock } from '../shared/blocks/NoticeBlock';
import { CalendarRangeBar } from '../shared/controls/CalendarRangeBar';
import { TextButton } from '../shared/controls/TextButton';
import { type IsoDate, isRealDay } from '../shared/dates/days';
import { inputDraft } from '../state/inputDrafts';
import { preferences } from '../state/settings/preferences';
import type { TaskViewSettings } from '../state/settings/taskViewSettings';
import { renamingTaskPath } from '../state/tasks/renameTask';
import { activeFilterCount } from '../state/tasks/taskFilter';
import { parseTaskListKey, type TaskList, taskListKey, taskListView } from '../state/tasks/taskLists';
import { allTasks } from '../state/tasks/taskMap';
import { taskVocabularyCached } from '../state/tasks/taskVocabulary';
import { today } from '../state/today';
import { taskCalendarRanges } from '../state/userStateFormat';
import { TaskDetailSplit } from './detail/TaskDetailSplit';
import { GroupedTaskList } from './GroupedTaskList';
import { KeyedRows } from './KeyedRows';
import { MatrixRulesButton } from './matrix/MatrixRulesEditor';
import { TaskMatrix } from './matrix/TaskMatrix';
import type { TaskGroup } from './order/dateGroups';
import { groupTasks } from './order/groupTasks';
import type { Composer, ComposerProps } from './quickAdd/composer';
import { TaskAdd } from './quickAdd/TaskAdd';
import { TaskBoard } from './TaskBoard';
import { TaskTable } from './table/TaskTable';
import { isListed, visiblePaths } from './taskPipeline';
import { tasksEmptyText } from './tasksEmptyText';
import { TaskTimeline } from './timeline/TaskTimeline';
import { TasksBar } from './toolbar/TasksBar';
import { entryPaths, rowPaths, useAddedTask } from './useAddedTask';
import { useTaskRows } from './useTaskRows';
import { setVisibleTaskOrder } from './view/selection';
import { columnPatch } from './view/setTaskColumnValue';
import { calendarRange, setCalendarRange, taskViewState, toggleTaskGroupCollapsed } from './view/viewState';

/** What every layout is drawn from. */
interface LayoutProps extends ReturnType<typeof useTaskRows>, ComposerProps {
  readonly list: TaskList;
  readonly label: string;
  readonly settings: TaskViewSettings;
  readonly collapsed: ReadonlySet<string>;
  /**
   * The picked day, or today when none is picked. A task begun in the calendar layout is due on
   * it.
   */
  readonly anchor: IsoDate;
  readonly onAnchor: (day: IsoDate) => void;
  /** The path of the task that was made last. */
  readonly added: string | null;
}

/**
 * The keys are the layout names that settings may hold. `satisfies` checks that each function
 * takes LayoutProps and still keeps the exact keys, so a layout that is missing here is a type
 * error where the table is indexed.
 */
const layouts = {
  list: ListLayout,
  table: TableLayout,
  board: BoardLayout,
  calendar: CalendarLayout,
  timeline: TimelineLayout,
  matrix: MatrixLayout,
} as const satisfies Readonly<Record<string, (props: LayoutProps) => ComponentChildren>>;

/** The screen of one list of tasks; `target` is the list's key. */
export function TasksView({ target }: { readonly target: string }) {
  // Null for today, whichever day that is by now.
  const [picked, setPicked] = useState<IsoDate | null>(null);
  // Going back to today stores null and not the date, so the screen moves on when `today` changes,
  // while any other day stays put. `peek` is enough, as the day is only compared when the callback
  // runs.
  const onAnchor = (day: IsoDate) => setPicked(day === today.peek() ? null : day);
  // The key makes a new ListScreen for each list, so the composer and the draft check start
  // afresh. The picked day is kept out here and outlasts the change.
  return <ListScreen key={target} target={target} anchor={picked ?? today.value} onAnchor={onAnchor} />;
}

interface ListScreenProps {
  readonly target: string;
  readonly anchor: IsoDate;
  readonly onAnchor: (day: IsoDate) => void;
}

function ListScreen({ target, anchor, onAnchor }: ListScreenProps) {
  // Parsed again only for another key, so the same list object is handed down from render to
  // render.
  const list = useMemo(() => parseTaskListKey(target), [target]);
  const saved = preferences.value.taskViews;
  const { label, side, missing } = taskListView(list, saved);
  const settings = taskViewState(list, saved);
  // A matrix list has its one layout, whatever its settings say. The toolbar hides the choice of
  // layout for the same reason.
  const layout = list.kind === 'matrix' ? 'matrix' : settings.layout;
  const tasks = useTaskRows(list, side, settings, layout === 'list' || layout === 'table');
  // Kept as long as the saved value is the same one, because the effect below depends on the
  // identity of the set.
  const collapsed = useMemo(() => new Set(settings.collapsed), [settings.collapsed]);
  // Text left over in this list's draft opens the line again at once. An openedAt of 0 marks that
  // case, and keeps the line from taking the focus when nobody asked for it.
  const [composer, setComposer] = useState<Composer | null>(
    inputDraft(taskListKey(list)) === '' ? null : { group: null, openedAt: 0 },
  );
  const screen = useRef<HTMLDivElement>(null);
  const added = useAddedTask(screen, { list, layout, collapsed, groups: tasks.groups });
  // Published before the browser paints, so the order matches the rows on screen. A deleted view
  // shows no rows and so publishes none.
  useLayoutEffect(() => {
    setVisibleTaskOrder(missing ? [] : visiblePaths(tasks.groups, collapsed));
  }, [tasks, collapsed, missing]);
  // The function is returned as the clean-up and runs only on unmount. In the effect above it
  // would run at each change of the tasks, and would end a renaming that is still going on.
  useLayoutEffect(() => leaveList, []);

  // The time is the key of the line at the top, so asking for a new task again replaces that line
  // with a fresh one that takes the focus.
  const onCompose = (group: string | null) => setComposer({ group, openedAt: performance.now() });
  const onClose = () => setComposer(null);
  const group = composer?.group ?? null;
  // Its band is gone with its last task, or with the layout.
  const isInGroup = layout === 'board' || (layout === 'list' && tasks.groups.some(({ id }) => id === group));
  // The group stays set even when its band is gone and the line has moved to the top, so the task
  // still gets the value of the group it was begun in. Without a group, only the calendar fills in
  // something.
  const fillIn = () =>
    group !== null ? columnPatch(settings.groupBy, group) : layout === 'calendar' ? { due: anchor } : null;
  const Layout = layouts[layout];
  // What the toolbar gets beside its own controls. The list, the table and the board have no entry
  // and pass undefined.
  const extras: Partial<Record<typeof layout, ComponentChildren>> = {
    matrix: <MatrixRulesButton />,
    calendar: (
      <CalendarRangeBar
        range={calendarRange.value}
        views={taskCalendarRanges}
        onRange={setCalendarRange}
        today={today.value}
        weekStart={preferences.value.weekStart}
        {...{ anchor, onAnchor }}
      />
    ),
    timeline: <CalendarRangeBar range="2weeks" anchor={anchor} today={today.value} onAnchor={onAnchor} />,
  };
  return (
    <div ref={screen} class="orvu-tasks">
      <TasksBar
        view={list}
        config={settings}
        saved={saved}
        count={missing ? 0 : tasks.open.length}
        extra={extras[layout]}
        hideLayout={layout === 'matrix'}
        onNew={() => onCompose(null)}
      />
      {composer && !(group !== null && isInGroup) && (
        <TaskAdd key={composer.openedAt} view={list} takesFocus={composer.openedAt > 0} {...{ fillIn, onClose }} />
      )}
      {missing ? (
        <DeletedView id={label} />
      ) : (
        <Layout
          {...tasks}
          {...{ list, label, settings, collapsed, anchor, onAnchor, added, composer, onCompose, onClose }}
        />
      )}
    </div>
  );
}

/**
 * Both are shared state that outlives the screen: a renaming or an order left behind would point
 * at rows that are no longer drawn.
 */
function leaveList(): void {
  renamingTaskPath.value = null;
  setVisibleTaskOrder([]);
}

/**
 * A group's own line for a new task is drawn in here, which is why ListScreen leaves out the one
 * at the top while that group exists. The notice for an empty list replaces the detail split too.
 */
function ListLayout(props: LayoutProps) {
  const { list, label, settings, groups, collapsed, composer, onCompose, onClose } = props;
  if (groups.length === 0) return <NothingHere {...props} />;
  return (
    <TaskDetailSplit>
      <KeyedRows
        kind="listbox"
        label={`${label} tasks`}
        paths={() => entryPaths(groups)}
        compose={() => onCompose(null)}
      >
        <GroupedTaskList view={list} by={settings.groupBy} {...{ groups, collapsed, composer, onCompose, onClose }} />
      </KeyedRows>
    </TaskDetailSplit>
  );
}

/**
 * The composer isn't handed to the table, so a new task is always typed in the line above it.
 */
function TableLayout(props: LayoutProps) {
  const { list, label, settings, groups, collapsed } = props;
  if (groups.length === 0) return <NothingHere {...props} />;
  return (
    <TaskDetailSplit>
      <KeyedRows kind="grid" label={`${label} tasks`} paths={() => rowPaths(groups)}>
        <TaskTable
          {...{ groups, collapsed }}
          view={list}
          by={settings.groupBy}
          columns={settings.columns}
          onToggleGroup={(id) => toggleTaskGroupCollapsed(list, id)}
        />
      </KeyedRows>
    </TaskDetailSplit>
  );
}

/** Finished tasks inside their groups, and empty groups too. They are sorted already: open ones always come first. */
function mixedGroups({ open, completed, settings }: LayoutProps) {
  return groupTasks([...open, ...completed], settings.groupBy, today.value, taskVocabularyCached());
}

/**
 * Has no notice for an empty list, since a column without cards can still take a new task.
 */
function BoardLayout(props: LayoutProps) {
  const { settings, list, added, composer, onCompose, onClose } = props;
  return (
    <TaskBoard
      groups={mixedGroups(props)}
      by={settings.groupBy}
      view={list}
      {...{ added, composer, onCompose, onClose }}
    />
  );
}

/** Every dated note of the vault, to look at only: the list's filter, order and groups don't apply. */
function CalendarLayout({ anchor, onAnchor }: LayoutProps) {
  const { weekStart, calendarHourStart } = preferences.value;
  return (
    <CalendarBody
      view={calendarRange.value}
      items={datedNotesSource}
      today={today.value}
      editable={false}
      hourStart={calendarHourStart}
      onView={setCalendarRange}
      {...{ anchor, onAnchor, weekStart }}
    />
  );
}

function TimelineLayout(props: LayoutProps) {
  const { open, completed, anchor, list, collapsed } = props;
  // One real day is enough to be dated: a task that is scheduled but has no due day isn't among
  // these.
  const undated = [...open, ...completed].filter(({ due, scheduled }) => !isRealDay(due) && !isRealDay(scheduled));
  // The undated tasks have a row of their own.
  const isUndatedGroup = ({ id }: TaskGroup) => columnPatch(props.settings.groupBy, id)?.due === null;
  // The group is told by what its column would write, not by its id. A patch that doesn't touch
  // `due` gives undefined, which isn't null, so groups of that kind stay.
  const groups = mixedGroups(props).filter((group) => !isUndatedGroup(group));
  return <TaskTimeline groups={groups} today={today.value} view={list} {...{ undated, anchor, collapsed }} />;
}

function MatrixLayout({ open, list, settings, added }: LayoutProps) {
  // The finished tasks are picked from all tasks by the list's own filters, and only when they are
  // to be shown. `open` then stands before them.
  const done = preferences.value.taskMatrix.showDone
    ? allTasks.value.filter((task) => task.done && isListed(task, list, settings.filters, today.value))
    : [];
  return <TaskMatrix tasks={[...open, ...done]} view={list} added={added} />;
}

/**
 * Three finished tasks and no open one give "Everything here is finished.", which goes before any
 * other reason.
 */
function NothingHere({ list, settings, onCompose }: LayoutProps) {
  const isFinished = allTasks.value.some((task) => task.done && isListed(task, list, settings.filters, today.value));
  // The two flags tell whether there are tasks at all and whether a filter is on, so the text can
  // name the likely cause.
  const why = tasksEmptyText(list, allTasks.value.length > 0, activeFilterCount(settings.filters) > 0);
  return (
    <NoticeBlock
      icon="list-checks"
      title="Nothing here"
      body={isFinished ? 'Everything here is finished.' : why}
      actions={<TextButton label="New task" large onClick={() => onCompose(null)} />}
    />
  );
}

/**
 * ListScreen passes the view's label as `id`, so the label is what stands in the text.
 */
function DeletedView({ id }: { readonly id: string }) {
  const body = (
    <>
      Nothing is saved as <code class="orvu-mono">{id}</code> any more. Pick a list from the sidebar, or save this pane
      as a new view.
    </>
  );
  return <NoticeBlock icon="list-checks" title="This view was deleted" body={body} />;
}
