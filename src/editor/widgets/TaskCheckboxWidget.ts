import type { EditorView } from '@codemirror/view';
import { checkboxClass, widgetClass } from '../preview/previewClasses';
import { SourceWidget } from './SourceWidget';

/** The check box of a task line. What it shows is the note's to say, so a switched box is drawn anew. */
export class TaskCheckboxWidget extends SourceWidget {
  constructor(private readonly checked: boolean) {
    super([checked]);
  }

  toDOM(view: EditorView): HTMLElement {
    const box = document.createElement('input');
    box.type = 'checkbox';
    box.className = `${checkboxClass} ${widgetClass.task}`;
    box.checked = this.checked;
    box.setAttribute('aria-label', 'Task');
    // By key or screen reader: a press has changed the note before its click would switch the box.
    box.onchange = () => {
      box.checked = this.checked;
      const position = view.posAtDOM(box);
      if (toggleTaskMark(view, position)) focusBoxAt(view, position);
    };
    return box;
  }
}

/** Turns the "[ ]" at a position into "[x]" and back. False where there is none, or the text can't be edited. */
export function toggleTaskMark(view: EditorView, position: number): boolean {
  const mark = view.state.sliceDoc(position, position + 3);
  if (view.state.readOnly || !/^\[.\]$/.test(mark)) return false;
  view.dispatch({
    changes: { from: position + 1, to: position + 2, insert: mark === '[ ]' ? 'x' : ' ' },
    userEvent: 'input.task',
  });
  return true;
}

function focusBoxAt(view: EditorView, position: number): void {
  const boxes = view.contentDOM.querySelectorAll<HTMLInputElement>(`.${widgetClass.task}`);
  for (const box of boxes) {
    if (view.posAtDOM(box) === position) box.focus();
  }
}
