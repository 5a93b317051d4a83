import { isTypingTarget } from '../shared/keyboard';
import { openFile } from '../state/navigate';
import { archiveTasks, flagTasks, setTasksDate } from '../state/tasks/taskFields';
import { tasksByPath } from '../state/tasks/taskMap';
import type { TaskRecord } from '../state/tasks/taskRecord';
import { toggleTasksDone } from '../state/tasks/taskStatus';
import { today } from '../state/today';
import { closeTaskSheet, openTaskDetail, taskDetailMode, taskSheetPath } from './detail/openTaskDetail';
import { openTaskPriorityMenu, openTaskStatusMenu } from './marks/markMenus';
import { revealTaskRow, taskRowIn, type WindowedPaths } from './revealTaskRow';
import {
  clearTaskSelection,
  moveTaskCursor,
  selectAllTasks,
  selectedTaskPaths,
  taskCursor,
  visibleTaskOrder,
} from './view/selection';

/** What the keys need of the shown layout. */
export interface KeyedLayout {
  readonly paths: WindowedPaths;
  /** Opens the composer; only the list has one for this key. */
  readonly compose?: (() => void) | undefined;
}

interface KeyContext extends KeyedLayout {
  readonly event: KeyboardEvent;
  readonly list: HTMLElement;
  readonly cursor: TaskRecord | undefined;
  /** The selection, or else the cursor's task. */
  readonly targets: readonly string[];
}

type KeyAction = (context: KeyContext) => unknown;

function moveBy(step: Parameters<typeof moveTaskCursor>[0]): KeyAction {
  return ({ event, list, paths }) => {
    const path = moveTaskCursor(step, event.shiftKey);
    if (path === null) return;
    // The row that has the focus may leave the window of drawn rows.
    list.focus({ preventScroll: true });
    revealTaskRow(list, path, paths, (row) => {
      if (document.activeElement === list && taskCursor.peek() === path) row.focus({ preventScroll: true });
    });
  };
}

function menuAtCursor(open: typeof openTaskStatusMenu): KeyAction {
  return ({ list, cursor }) => {
    const row = cursor && taskRowIn(list, cursor.path);
    if (!cursor || !row) return;
    const { left, bottom } = (row.querySelector('.orvu-task-status') ?? row).getBoundingClientRect();
    open(cursor, { x: left, y: bottom });
  };
}

function toggleDetail({ path }: TaskRecord): void {
  const isOverlay = ['sheet', 'modal'].includes(taskDetailMode());
  if (isOverlay && taskSheetPath.peek() === path) closeTaskSheet();
  else openTaskDetail(path);
}

const keyActions: Readonly<Record<string, KeyAction>> = {
  ArrowDown: moveBy(1),
  j: moveBy(1),
  ArrowUp: moveBy(-1),
  k: moveBy(-1),
  Home: moveBy('first'),
  End: moveBy('last'),
  Escape: clearTaskSelection,
  Enter: ({ cursor }) => cursor && openFile(cursor.path),
  ' ': ({ cursor }) => cursor && toggleDetail(cursor),
  x: ({ targets }) => toggleTasksDone(targets),
  s: menuAtCursor(openTaskStatusMenu),
  p: menuAtCursor(openTaskPriorityMenu),
  c: ({ compose }) => compose?.(),
  f: ({ targets, cursor }) => flagTasks(targets, !cursor?.flagged),
  t: ({ targets }) => setTasksDate(targets, 'due', today.peek()),
  d: ({ targets }) => setTasksDate(targets, 'due', null),
  e: ({ targets }) => archiveTasks(targets, true),
  a: selectAllTasks,
};

/** With Meta, Control or Alt these are the platform's. */
const plainKeys = ['j', 'k', 'x', 's', 'p', 'c'];

/** On a button, these press it. */
const pressKeys = ['Enter', ' '];

function isOurs({ key, metaKey, ctrlKey, altKey }: KeyboardEvent, { compose }: KeyedLayout): boolean {
  if (key === 'a') return metaKey || ctrlKey;
  if (key === 'c' && !compose) return false;
  return !(plainKeys.includes(key) && (metaKey || ctrlKey || altKey));
}

/** The key handler of the list box and of the table's grid. */
export function handleRowKey(event: KeyboardEvent, layout: KeyedLayout): void {
  const list = event.currentTarget;
  const action = keyActions[event.key];
  if (!action || !(list instanceof HTMLElement) || isTypingTarget(event.target) || !isOurs(event, layout)) return;
  if (pressKeys.includes(event.key) && event.target instanceof Element && event.target.closest('button')) return;
  event.preventDefault();
  // A task that a filter has hidden since is still selected, but nobody means it.
  const shown = new Set(visibleTaskOrder());
  const at = taskCursor.peek() ?? '';
  const cursor = shown.has(at) ? tasksByPath.peek().get(at) : undefined;
  const selected = [...selectedTaskPaths.peek()].filter((path) => shown.has(path));
  action({ ...layout, event, list, cursor, targets: selected.length === 0 && cursor ? [cursor.path] : selected });
}
