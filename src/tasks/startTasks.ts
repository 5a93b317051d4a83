import { registerPropertiesBand } from '../components/properties/propertiesBand';
import { isAtOrUnder, movedPath } from '../shared/pathParts';
import { onPathMoved, onPathTrashed } from '../state/files/pathMoves';
import { startTaskMap, taskPathSet } from '../state/tasks/taskMap';
import { taskVocabularyCached } from '../state/tasks/taskVocabulary';
import { closeTaskSheet, openTaskSheet, taskSheetPath } from './detail/openTaskDetail';
import { TaskBand } from './rows/TaskBand';
import { carrySelection } from './view/selection';
import { followTaskFolders, startTaskViewState } from './view/viewState';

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
  registerPropertiesBand({
    isTask: (path) => taskPathSet.value.has(path),
    vocabulary: taskVocabularyCached,
    Band: TaskBand,
  });
  onPathMoved((from, to) => {
    followPaths((path) => movedPath(path, from, to));
    followTaskFolders(from, to);
  });
  onPathTrashed((trashed) => followPaths((path) => (isAtOrUnder(path, trashed) ? null : path)));
}
