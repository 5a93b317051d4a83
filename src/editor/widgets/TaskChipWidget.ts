/*
 * Decides what stands behind the text of a task line and draws it: marks for a task that has its
 * own note, or a button that makes such a note. `taskLineWidgets` is the way in; it looks the task
 * up and picks one of the two widgets, or null. Both inherit `coordsAt`, which keeps the caret at
 * the height of the line's text.
 */
import type { EditorView, Rect, WidgetType } from '@codemirror/view';
import { relativeDayLabel } from '../../shared/dates/dayLabels';
import { isRealDay } from '../../shared/dates/days';
import { newElement } from '../../shared/html/newElement';
import { iconElement, makeIconButton } from '../../shared/icons/iconButton';
import { priorityIconSvg } from '../../shared/icons/priorityIcon';
import { taskLinkTarget } from '../../shared/text/taskLine';
import { preferences } from '../../state/settings/preferences';
import type { PreviewOptions } from '../preview/livePreview';
import { widgetClass } from '../preview/previewClasses';
import { SourceWidget } from './SourceWidget';
import { convertTaskLine, lookupTaskLine, type TaskLineInfo } from './taskLines';

const span = (className: string, ...content: (Node | string)[]) => newElement('span', { className }, ...content);

function dateMark(day: string, isDue: boolean, today: string): HTMLElement {
  const icon = iconElement(isDue ? 'calendar' : 'clock');
  const mark = span('orvu-task-when', icon, span('', relativeDayLabel(day, today)));
  mark.title = `${isDue ? 'Due' : 'Scheduled'} ${day}`;
  // Days are compared as text, which needs a form that sorts by time. An earlier day that
  // `isRealDay` turns down counts as `later`, not as `overdue`.
  mark.dataset.when = day === today ? 'today' : day < today && isRealDay(day) ? 'overdue' : 'later';
  return mark;
}

function repeatMark(rule: string): HTMLElement {
  return newElement('span', { className: 'orvu-task-repeat', title: `Repeats ${rule}` }, iconElement('refresh-cw'));
}

/** Stands behind a task's text, but not always right beside it. */
abstract class AfterTaskWidget extends SourceWidget {
  /** The caret at the end of the line stays with the text. There CodeMirror has put an empty picture, lower than letters. */
  override coordsAt(dom: HTMLElement): Rect | null {
    const range = document.createRange();
    // The range covers what comes before the widget in its parent, so its rectangles run from the
    // start of the line to the widget's edge.
    range.selectNodeContents(dom.parentElement ?? dom);
    range.setEndBefore(dom);
    const rects = Array.from(range.getClientRects());
    const end = rects.at(-1);
    // The last rectangle gives the place across, and the last one taller than it gives the height.
    // With heights 20, 18 and 0, the caret stands at the third and is 18 high. Without rectangles,
    // or when none is taller, the answer is null.
    const text = rects.findLast(({ height }) => end && height > end.height);
    return text && end ? { left: end.left, right: end.left, top: text.top, bottom: text.bottom } : null;
  }
}

/** Id, priority, date, repeat and contexts of a linked task, after its line. */
class TaskChipWidget extends AfterTaskWidget {
  constructor(private readonly info: TaskLineInfo) {
    // `today` is part of the key because the day's label and its overdue state depend on it: the
    // same task has to be drawn anew on another day.
    super([info.task, info.priorityLevel, info.today]);
  }

  toDOM(): HTMLElement {
    const { task, priorityLevel, today } = this.info;
    // The due day wins, and the scheduled one shows only without it. `dateMark` is told which of
    // them it got, for the icon and the title.
    const day = task.due ?? task.scheduled;
    // Each absent part leaves `false` in the list, and so does a priority of 0. Of the contexts at
    // most two are shown.
    const marks = [
      task.id !== null && span('orvu-task-id orvu-tnum', task.id),
      priorityLevel > 0 &&
        newElement('span', { className: 'orvu-priority-mark', innerHTML: priorityIconSvg(priorityLevel) }),
      day !== null && dateMark(day, task.due !== null, today),
      task.recurrence !== null && repeatMark(task.recurrence),
      ...task.contexts.slice(0, 2).map((context) => span('orvu-task-context', context)),
    ];
    // `false` has to go before the rest is passed on as content, since `span` takes only nodes and
    // strings.
    return span(widgetClass.taskChip, ...marks.filter((mark) => mark !== false));
  }
}

/** Offers to make a task's note of a plain task line. */
class TaskConvertWidget extends AfterTaskWidget {
  constructor(private readonly notePath: string) {
    super([notePath]);
  }

  toDOM(view: EditorView): HTMLElement {
    // The position is asked for at the press, not when the button is made, as edits above may have
    // moved the line since. `button` is assigned by then, though it is declared below.
    const convert = () => convertTaskLine(view, this.notePath, view.posAtDOM(button));
    const button: HTMLElement = makeIconButton('file-plus', 'Convert to a task note', convert, widgetClass.taskCta);
    return button;
  }
}

/** What stands at the end of a task line, if anything. */
export function taskLineWidgets(afterBox: string, editable: boolean, options: PreviewOptions): WidgetType | null {
  const info = lookupTaskLine(afterBox, options.resolve);
  if (info) return new TaskChipWidget(info);
  // `afterBox` starts behind the check box, so a box is put in front again to give
  // `taskLinkTarget` a whole task line. A line that already links to a target gets no button, even
  // if the lookup found no task for it.
  const isOffered = editable && preferences.peek().taskConvertButton && taskLinkTarget(`- [ ]${afterBox}`) === null;
  return isOffered ? new TaskConvertWidget(options.path) : null;
}
