import { isAtOrUnder, movedPath } from '../bridge/paths';
import { onPathMoved, onPathTrashed } from '../state/files/pathMoves';
import { startTaskMap } from '../state/tasks/taskMap';
import { closeTaskSheet, openTaskSheet, taskSheetPath } from './detail/openTaskDetail';
import { carrySelection } from './view/selection';
import { startTaskViewState } from './view/viewState';

function followPaths(pathAfter: (path: string) => string | null): void {
  carrySelection(pathAfter);
  const shown = taskSheetPath.peek();
  const after = shown === null ? null : pathAfter(shown);
  if (after === null) closeTaskSheet();
  else openTaskSheet(after);
}

/** Called once by the start-up list. It loads no screen. */
export function startTasks(): void {
  startTaskMap();
  startTaskViewState();
  onPathMoved((from, to) => followPaths((path) => movedPath(path, from, to)));
  onPathTrashed((trashed) => followPaths((path) => (isAtOrUnder(path, trashed) ? null : path)));
}
