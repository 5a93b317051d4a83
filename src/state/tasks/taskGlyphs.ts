import type { TaskVocabulary } from '../../bridge/records/schema';
import type { StatusGlyph } from '../../shared/icons/statusIcon';
import type { TaskRecord } from './taskRecord';

/** Statuses are free words: their place in the vault's list says which shape they get. */
export function statusGlyph(status: string | null, vocabulary: TaskVocabulary): StatusGlyph {
  const { completed, initial } = vocabulary;
  if (status !== null && completed.includes(status))
    return { kind: status === completed[0] ? 'done' : 'cancelled', fill: 1 };
  if (status === 'backlog') return { kind: 'backlog', fill: 0 };
  const [first, ...later] = vocabulary.status.filter((name) => name !== 'backlog' && !completed.includes(name));
  if (status === null || status === initial || status === first) return { kind: 'todo', fill: 0 };
  return { kind: 'progress', fill: later.filter((name) => name !== initial).indexOf(status) > 0 ? 0.75 : 0.5 };
}

/** How high a priority is: from 0 for none to 4 for the highest, however many the vault has. */
export function priorityLevel(rung: number, rungs: number): number {
  if (rung < 0) return 0;
  if (rung === rungs - 1) return 4;
  return Math.min(3, Math.max(1, Math.ceil(((rung + 1) * 3) / Math.max(1, rungs - 1))));
}

export function taskPriorityLevel(task: TaskRecord, vocabulary: TaskVocabulary): number {
  return priorityLevel(task.priorityRank, vocabulary.priority.length);
}

/** A value as people read it: "in-progress" becomes "In progress". */
export function humanize(word: string): string {
  const text = word.replace(/[-_]/g, ' ');
  return text.charAt(0).toUpperCase() + text.slice(1);
}

/** What a status button is called. */
export function statusLabel(status: string | null): string {
  return `Status: ${humanize(status ?? 'none')}`;
}
