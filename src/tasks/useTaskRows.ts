import { useMemo } from 'preact/hooks';
import { stableList } from '../shared/sameItems';
import { preferences } from '../state/settings/preferences';
import type { TaskSide, TaskViewSettings } from '../state/settings/taskViewSettings';
import { heldTasks } from '../state/tasks/heldTasks';
import type { TaskList } from '../state/tasks/taskLists';
import { allTasks, taskParentOf } from '../state/tasks/taskMap';
import { taskVocabularyCached } from '../state/tasks/taskVocabulary';
import { today } from '../state/today';
import { listedTasks, rowGroups } from './taskPipeline';
import { tasksShowDone } from './view/viewState';

const noParents: ReadonlyMap<string, string> = new Map();

/** Every task, one that was just finished as it was before: so its row keeps its place, and nothing is sorted anew. */
const tasksAsHeld = stableList(() => {
  const held = heldTasks.value;
  return held.size > 0 ? allTasks.value.map((task) => held.get(task.path) ?? task) : allTasks.value;
});

/** The tasks of a list and their groups, worked out again only when something that they depend on has changed. */
export function useTaskRows(list: TaskList, side: TaskSide, settings: TaskViewSettings, holdsRows: boolean) {
  const { sort, sortDir, groupBy, filters } = settings;
  const parentOf = preferences.value.taskNestSubtasks ? taskParentOf.value : noParents;
  const [day, showDone, vocabulary] = [today.value, tasksShowDone.value, taskVocabularyCached()];
  const pool = (holdsRows ? tasksAsHeld : allTasks).value;
  return useMemo(() => {
    const query = { list, side, sort, sortDir, groupBy, filters, showDone, today: day };
    const listed = listedTasks(pool, query);
    return { ...listed, groups: rowGroups(listed, query, vocabulary, parentOf) };
  }, [pool, list, side, sort, sortDir, groupBy, filters, showDone, day, vocabulary, parentOf]);
}
