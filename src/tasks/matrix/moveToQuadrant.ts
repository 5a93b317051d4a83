import type { TaskVocabulary } from '../../bridge/records/schema';
import { relativeDayLabel } from '../../shared/dates/dayLabels';
import { addDays, type IsoDate, todayIso } from '../../shared/dates/days';
import { toast, toastError } from '../../shared/toast/toast';
import { preferences } from '../../state/settings/preferences';
import type { TaskMatrixSettings } from '../../state/settings/taskMatrixSettings';
import { currentFields, writeTaskPatch } from '../../state/tasks/taskFields';
import { tasksByPath } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import {
  type MatrixClass,
  matrixQuadrant,
  priorityRungs,
  type Quadrant,
  quadrantNames,
  taskMatrixClass,
} from './quadrants';

export type QuadrantPatch = Partial<Pick<TaskRecord, 'priority' | 'due' | 'scheduled' | 'flagged'>>;

type Target = Pick<MatrixClass, 'important' | 'urgent'>;

function withRungAndFlag(
  task: TaskRecord,
  now: MatrixClass,
  target: Target,
  settings: TaskMatrixSettings,
  vocabulary: TaskVocabulary,
): TaskRecord {
  const { top, threshold } = priorityRungs(settings, vocabulary);
  let { priorityRank, flagged } = task;
  if (target.important && !now.important) {
    if (top >= 0) priorityRank = threshold;
    else flagged ||= settings.flaggedImportant;
  } else if (!target.important && now.important) {
    priorityRank = Math.min(priorityRank, threshold - 1);
    flagged &&= !settings.flaggedImportant;
  }
  if (settings.topRungUrgent && top >= 0) {
    if (target.important && target.urgent && !now.byDate) priorityRank = top;
    else if (!target.urgent && priorityRank === top) priorityRank = (target.important ? top : threshold) - 1;
  }
  return { ...task, priorityRank, flagged };
}

/** A date is set or pushed out, never removed. */
function newDate(
  task: TaskRecord,
  now: MatrixClass,
  target: Target,
  { dateField, urgentWithinDays }: TaskMatrixSettings,
  today: IsoDate,
): QuadrantPatch {
  if (target.urgent && !now.urgent) return dateField === 'scheduled' ? { scheduled: today } : { due: today };
  if (target.urgent || !now.byDate) return {};
  const later = addDays(today, urgentWithinDays + 1);
  return dateField === 'scheduled' || task.due === null ? { scheduled: later } : { due: later };
}

/** The least change that puts a task into a quadrant. Null when it is there, or the rules can't put it there. */
export function moveToQuadrant(
  task: TaskRecord,
  quadrant: Quadrant,
  settings: TaskMatrixSettings,
  vocabulary: TaskVocabulary,
  today: IsoDate,
): QuadrantPatch | null {
  const rules = [settings, vocabulary, today] as const;
  if (matrixQuadrant(task, ...rules) === quadrant) return null;
  const target = { important: quadrant <= 2, urgent: quadrant % 2 === 1 };
  const ranked = withRungAndFlag(task, taskMatrixClass(task, ...rules), target, settings, vocabulary);
  const date = newDate(ranked, taskMatrixClass(ranked, ...rules), target, settings, today);
  if (matrixQuadrant({ ...ranked, ...date }, ...rules) !== quadrant) return null;
  return {
    ...(ranked.priorityRank !== task.priorityRank && { priority: vocabulary.priority[ranked.priorityRank] ?? null }),
    ...date,
    ...(ranked.flagged !== task.flagged && { flagged: ranked.flagged }),
  };
}

/** The least change that puts a task into a quadrant under the user's rules, as they are now. */
export function patchForQuadrant(task: TaskRecord, quadrant: Quadrant): QuadrantPatch | null {
  return moveToQuadrant(task, quadrant, preferences.peek().taskMatrix, taskVocabularyCached(), todayIso());
}

/** Puts a task into a quadrant, with a toast that takes it back, or says that the rules have no way. */
export function moveTaskToQuadrant(path: string, quadrant: Quadrant): void {
  const task = tasksByPath.peek().get(path);
  const today = todayIso();
  const rules = [preferences.peek().taskMatrix, taskVocabularyCached(), today] as const;
  if (!task || matrixQuadrant(task, ...rules) === quadrant) return;
  const patch = patchForQuadrant(task, quadrant);
  if (!patch) {
    toastError(`Your matrix rules can't place this in ${quadrantNames[quadrant]}`);
    return;
  }
  const before = currentFields(path, Object.keys(patch));
  if (!writeTaskPatch(path, patch)) return;
  const day = patch.due ?? patch.scheduled;
  const dated = day ? ` · ${patch.due ? 'due' : 'scheduled'} ${relativeDayLabel(day, today)}` : '';
  toast(`Moved to ${quadrantNames[quadrant]}${dated}`, { label: 'Undo', run: () => writeTaskPatch(path, before) });
}
