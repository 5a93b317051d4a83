/*
 * Small marks that show a task's status, priority and id. The status and priority marks take ready
 * glyphs or levels and put a copy of an SVG into a span, while `TaskPriorityMark` first derives
 * level and title from a task and the cached vocabulary.
 */
import { copyOf } from '../../shared/icons/copyOf';
import { priorityIconSvg } from '../../shared/icons/priorityIcon';
import { type StatusGlyph, statusIconSvg } from '../../shared/icons/statusIcon';
import { humanize, taskPriorityLevel } from '../../state/tasks/taskGlyphs';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';

export function StatusMark({ glyph, size = 14 }: { readonly glyph: StatusGlyph; readonly size?: number | undefined }) {
  return <span class="orvu-status-mark" ref={copyOf(statusIconSvg(glyph, size))} />;
}

export function PriorityMark({ level, title }: { readonly level: number; readonly title?: string }) {
  // Without a title the mark gets no role or label, so a caller that shows it alone should pass
  // one.
  const name = title === undefined ? {} : ({ role: 'img', title, 'aria-label': title } as const);
  return <span class="orvu-priority-mark" {...name} ref={copyOf(priorityIconSvg(level))} />;
}

export function TaskPriorityMark({ task }: { readonly task: TaskRecord }) {
  // The title comes from the task's own priority text, the level from the vocabulary.
  const title = task.priority === null ? 'No priority' : `Priority: ${humanize(task.priority)}`;
  return <PriorityMark level={taskPriorityLevel(task, taskVocabularyCached())} title={title} />;
}

/** The id of a task; nothing when it has none. */
export function TaskIdChip({ task }: { readonly task: TaskRecord }) {
  return task.id === null ? null : <span class="orvu-task-id orvu-tnum">{task.id}</span>;
}
