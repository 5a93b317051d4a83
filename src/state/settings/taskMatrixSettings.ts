import { choice, field, flag, record, whole } from '../../shared/recordRules';
import { taskSorts } from './taskViewSettings';

const matrixDateFields = ['either', 'due', 'scheduled'] as const;

const readMatrix = record({
  /** How many of the highest priorities count as important. */
  importantRungs: field(whole(1, 3), 2),
  flaggedImportant: field(flag, true),
  /** Whether the highest priority alone makes a task urgent. */
  topRungUrgent: field(flag, true),
  /** A task is urgent when it is dated at most this many days ahead. */
  urgentWithinDays: field(whole(0, 14), 2),
  dateField: field(choice(...matrixDateFields), 'either'),
  showUnsorted: field(flag, true),
  sort: field(choice(...taskSorts), 'due'),
  showDone: field(flag, false),
});

/** What makes a task important or urgent, and what the matrix of the two shows. */
export type TaskMatrixSettings = ReturnType<typeof readMatrix>;

export function normaliseTaskMatrix(value: unknown): TaskMatrixSettings {
  const settings = readMatrix(value);
  // With one important priority, "urgent by priority" would leave nothing that is important only.
  return { ...settings, topRungUrgent: settings.topRungUrgent && settings.importantRungs > 1 };
}
