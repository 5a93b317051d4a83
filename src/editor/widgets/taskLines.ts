import type { EditorView } from '@codemirror/view';
import type { IsoDate } from '../../shared/dates/days';
import type { StatusGlyph } from '../../shared/icons/statusIcon';
import { fileStem } from '../../shared/pathParts';
import { linkKey } from '../../shared/text/linkText';
import { lineText, taskLinkTarget, taskPrefix } from '../../shared/text/taskLine';
import { quickCreateTaskInline } from '../../state/tasks/createTask';
import { statusGlyph, taskPriorityLevel } from '../../state/tasks/taskGlyphs';
import { tasksByPath } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { setTaskStatusOf } from '../../state/tasks/taskStatus';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { today } from '../../state/today';
import { wikilinkTo } from '../../state/vault/linkTargets';
import { madeTask } from './madeTasks';

/** All that the widgets of a line draw of the task that it links to. */
export interface TaskLineInfo {
  readonly task: TaskRecord;
  readonly glyph: StatusGlyph;
  readonly priorityLevel: number;
  readonly today: IsoDate;
}

/** The task that a line stands for: the text after its box is one link, to a task's note. */
export function lookupTaskLine(afterBox: string, resolve: (target: string) => string | null): TaskLineInfo | null {
  const target = /^\s*\[\[[^[\]]*\]\]\s*$/.test(afterBox) ? linkKey(afterBox) : '';
  const path = target === '' ? null : resolve(target);
  const task = path === null ? undefined : tasksByPath.peek().get(path);
  if (!task) return null;
  const vocabulary = taskVocabularyCached();
  const priorityLevel = taskPriorityLevel(task, vocabulary);
  return { task, glyph: statusGlyph(task.status, vocabulary), priorityLevel, today: today.peek() };
}

/** Makes a task's note of the task line at a position, and leaves a link to it there. Answers its path, or null. */
export function convertTaskLine(view: EditorView, notePath: string, position: number): string | null {
  const { from, text } = view.state.doc.lineAt(position);
  const prefix = taskPrefix(text);
  if (prefix === null || taskLinkTarget(text) !== null || view.state.readOnly) return null;
  const title = lineText(text) || 'New task';
  const path = quickCreateTaskInline(notePath, title);
  if (path === null) return null;
  const [completed] = taskVocabularyCached().completed;
  if (/\[x\]\s*$/i.test(prefix) && completed !== undefined) setTaskStatusOf(path, completed, { hold: false });
  // The line still says what it said, also where no file can be called that.
  const alias = title === fileStem(path) ? '' : title.replace(/[[\]|]/g, ' ');
  const link = `${prefix.endsWith(']') ? ' ' : ''}${wikilinkTo(path, notePath, undefined, alias)}`;
  // A line of a file from Windows keeps its end.
  const to = from + text.replace(/\r$/, '').length;
  view.dispatch({
    changes: { from: from + prefix.length, to, insert: link },
    effects: madeTask(path),
    userEvent: 'input.task',
  });
  return path;
}
