import { projectProgress } from '../../state/tasks/taskMap';
import type { SubtaskCount } from './TaskMeta';

const counts = new Map<string, SubtaskCount>();

/** `projectProgress` as one object for equal numbers, so that a row whose count is the same is not drawn again. */
export function subtaskCount(path: string): SubtaskCount | undefined {
  const progress = projectProgress(path);
  if (!progress) return undefined;
  const key = `${progress.done}/${progress.total}`;
  if (!counts.has(key)) counts.set(key, progress);
  return counts.get(key);
}
