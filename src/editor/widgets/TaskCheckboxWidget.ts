import { Facet } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { newElement } from '../../shared/html/newElement';
import { actOnPress } from '../../shared/icons/iconButton';
import { statusIconSvg } from '../../shared/icons/statusIcon';
import { statusLabel } from '../../state/tasks/taskGlyphs';
import { toggleTaskDone } from '../../state/tasks/taskStatus';
import { checkboxClass, widgetClass } from '../preview/previewClasses';
import { SourceWidget } from './SourceWidget';
import type { TaskLineInfo } from './taskLines';

/**
 * The check box of a task line. What it shows is the note's to say, so a switched box is drawn anew. A line that links
 * to a task's note has that task's status in its place.
 */
export class TaskCheckboxWidget extends SourceWidget {
  constructor(
    private readonly checked: boolean,
    private readonly linked: TaskLineInfo | null = null,
  ) {
    super([checked, linked?.task.path, linked?.task.status, linked?.glyph.kind, linked?.glyph.fill]);
  }

  toDOM(view: EditorView): HTMLElement {
    if (this.linked) return statusRing(view, this.linked);
    const className = `${checkboxClass} ${widgetClass.task}`;
    const box = newElement('input', { type: 'checkbox', className, checked: this.checked, ariaLabel: 'Task' });
    box.disabled = !canBeTicked(view);
    // By key or screen reader: a press has changed the note before its click would switch the box.
    box.onchange = () => {
      box.checked = this.checked;
      const position = view.posAtDOM(box);
      if (toggleTaskMark(view, position)) focusBoxAt(view, position);
    };
    return box;
  }
}

function statusRing(view: EditorView, { task, glyph }: TaskLineInfo): HTMLElement {
  const ring = newElement('button', { type: 'button', className: 'orvu-w-task-chip-ring orvu-task-status' });
  ring.title = 'Finish or reopen';
  ring.ariaLabel = statusLabel(task.status);
  Object.assign(ring.dataset, { kind: glyph.kind, path: task.path });
  ring.innerHTML = statusIconSvg(glyph, 16);
  actOnPress(ring, () => {
    const position = view.posAtDOM(ring);
    // The box follows, for whoever reads the note as plain text.
    const result = toggleTaskDone(task.path, { onUndo: () => reopenBoxes(view, task.path) });
    if (result) setTaskMark(view, position, result.done);
  });
  return ring;
}

/** The line may have moved since it was ticked. */
function reopenBoxes(view: EditorView, path: string): void {
  for (const ring of view.contentDOM.querySelectorAll<HTMLElement>('.orvu-task-status')) {
    if (ring.dataset.path === path) setTaskMark(view, view.posAtDOM(ring), false);
  }
}

/** Whether the boxes of a note can be ticked while it is read. It answers for the moment. */
export const tickedByReaders = Facet.define<() => boolean, () => boolean>({
  combine: ([answer = () => false]) => answer,
});

const canBeTicked = ({ state }: EditorView) => !state.readOnly || state.facet(tickedByReaders)();

/** Turns the "[ ]" at a position into "[x]" and back. False where there is none, or the text can't be edited. */
export function toggleTaskMark(view: EditorView, position: number): boolean {
  return setTaskMark(view, position, view.state.sliceDoc(position, position + 3) === '[ ]');
}

function setTaskMark(view: EditorView, position: number, isDone: boolean): boolean {
  const mark = view.state.sliceDoc(position, position + 3);
  const insert = isDone ? 'x' : ' ';
  if (!canBeTicked(view) || !/^\[.\]$/.test(mark) || mark[1] === insert) return false;
  view.dispatch({ changes: { from: position + 1, to: position + 2, insert }, userEvent: 'input.task' });
  return true;
}

function focusBoxAt(view: EditorView, position: number): void {
  const boxes = view.contentDOM.querySelectorAll<HTMLInputElement>(`.${widgetClass.task}`);
  for (const box of boxes) {
    if (view.posAtDOM(box) === position) box.focus();
  }
}
