import type { TaskVocabulary } from '../../bridge/records/schema';
import { daysBetween, type IsoDate, isRealDay } from '../../shared/dates/days';
import type { TaskMatrixSettings } from '../../state/settings/taskMatrixSettings';
import type { TaskRecord } from '../../state/tasks/taskRecord';

/** 1 is important and urgent, 2 only important, 3 only urgent, 4 neither. No note stores it: it follows from the rules. */
export type Quadrant = 1 | 2 | 3 | 4;

export const quadrantNames: Readonly<Record<Quadrant, string>> = {
  1: 'Do first',
  2: 'Schedule',
  3: 'Delegate',
  4: 'Eliminate',
};

export interface MatrixClass {
  readonly important: boolean;
  readonly urgent: boolean;
  /** What makes it urgent: its date, its priority, or both. */
  readonly byDate: boolean;
  readonly byRung: boolean;
}

/** The ranks of the highest priority, -1 when there are none, and of the lowest important one. */
export function priorityRungs(settings: TaskMatrixSettings, vocabulary: TaskVocabulary) {
  const top = vocabulary.priority.length - 1;
  return { top, threshold: Math.max(0, top - settings.importantRungs + 1) };
}

/** The date that the rules look at. */
function taskFieldDate(
  task: Pick<TaskRecord, 'due' | 'scheduled'>,
  field: TaskMatrixSettings['dateField'],
): IsoDate | null {
  return field === 'either' ? (task.due ?? task.scheduled) : task[field];
}

/** What the rules make of a priority's rank, a flag and a date. */
function matrixClass(
  rung: number,
  flagged: boolean,
  date: IsoDate | null,
  settings: TaskMatrixSettings,
  vocabulary: TaskVocabulary,
  today: IsoDate,
): MatrixClass {
  const { top, threshold } = priorityRungs(settings, vocabulary);
  const important = rung >= threshold || (settings.flaggedImportant && flagged);
  const byDate = date !== null && isRealDay(date) && daysBetween(today, date) <= settings.urgentWithinDays;
  const byRung = settings.topRungUrgent && top >= 0 && rung === top;
  return { important, urgent: byDate || byRung, byDate, byRung };
}

export function taskMatrixClass(
  task: TaskRecord,
  settings: TaskMatrixSettings,
  vocabulary: TaskVocabulary,
  today: IsoDate,
): MatrixClass {
  const date = taskFieldDate(task, settings.dateField);
  return matrixClass(task.priorityRank, task.flagged, date, settings, vocabulary, today);
}

export function matrixQuadrant(...placing: Parameters<typeof taskMatrixClass>): Quadrant {
  const { important, urgent } = taskMatrixClass(...placing);
  if (important) return urgent ? 1 : 2;
  return urgent ? 3 : 4;
}

/** A task of which the rules know nothing: it has no priority, no flag and no date. */
export function isUnsortedTask({ priorityRank, flagged, due, scheduled }: TaskRecord): boolean {
  return priorityRank < 0 && !flagged && due === null && scheduled === null;
}
