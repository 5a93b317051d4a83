import { computed } from '@preact/signals';
import { dirName } from '../../shared/pathParts';
import { openTaskCounts } from './taskLists';
import { allTasks } from './taskMap';

/** The folders that hold open tasks, sorted by path. One is a `parent` when another of them lies directly in it. */
export const taskFolders = computed(() => {
  const counts = openTaskCounts(allTasks.value);
  const parents = new Set([...counts.keys()].map(dirName));
  return [...counts]
    .sort(([a], [b]) => a.localeCompare(b))
    .map(([path, count]) => ({ path, count, parent: parents.has(path) }));
});
