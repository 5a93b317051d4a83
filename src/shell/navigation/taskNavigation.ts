import { computed } from '@preact/signals';
import { activeLeaf } from '../../state/leaves';
import { workspaceState } from '../../state/workspaceState';

/** The key of the list of tasks that is open; null while something else is. */
export const activeTasksTarget = computed(() => (activeLeaf.value?.kind === 'tasks' ? activeLeaf.value.target : null));

/** The folders that the desktop's sidebar shows unfolded among its lists of tasks. */
export function taskNavExpanded(): ReadonlySet<string> {
  return new Set(workspaceState().tasks.navExpanded);
}
