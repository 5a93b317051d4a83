/*
 * Puts a button behind the open items in a note's section of action items. The buttons are worked
 * out from the whole document, and again whenever it changes. Pressing one creates a task note and
 * writes a link behind the item; a line with such a link is no longer an open item, so its button
 * goes.
 */
import type { Extension, Range, Text } from '@codemirror/state';
import { Decoration, type DecorationSet, type EditorView } from '@codemirror/view';
import { decorateView } from '../../editor/text/decorateView';
import { KeyedWidget } from '../../editor/text/KeyedWidget';
import { madeTask } from '../../editor/widgets/madeTasks';
import { newElement } from '../../shared/html/newElement';
import { fileStem } from '../../shared/pathParts';
import { preferences } from '../../state/settings/preferences';
import { createTaskNote } from '../../state/tasks/createTask';
import { wikilinkTo } from '../../state/vault/linkTargets';
import { findSection } from '../note/sections';
import { parseActionItem } from './parseActionItem';

/** The button behind an open action item: it makes a task of it, and links to that from the line. */
class CreateTaskWidget extends KeyedWidget {
  constructor(
    readonly line: number,
    readonly title: string,
  ) {
    // Both values belong in the key because a press uses both: a line inserted above leaves the
    // title alone but changes the number.
    super([line, title]);
  }

  toDOM(view: EditorView): HTMLElement {
    const button = newElement('button', { type: 'button', className: 'orvu-voice-create-task' }, '→ Create task');
    button.addEventListener('mousedown', (event) => {
      event.preventDefault();
      event.stopPropagation();
      this.createTask(view);
    });
    return button;
  }

  private createTask(view: EditorView): void {
    const path = createTaskNote(preferences.peek().taskFolder, this.title);
    // No path means there is no task to link to, and doc.line throws for a number past the last
    // line.
    if (path === null || this.line > view.state.doc.lines) return;
    const { to, text } = view.state.doc.line(this.line);
    // A carriage return has to stay last: if the line ends at 10 with one, the link goes in at 9.
    const from = text.endsWith('\r') ? to - 1 : to;
    const link = wikilinkTo(path, view.dom.dataset.linksFrom, fileStem(path));
    view.dispatch({ changes: { from, insert: ` → ${link}` }, effects: madeTask(path), userEvent: 'input' });
  }
}

/** A button for each open item of the first section "Action items". */
function actionItemDecorations(doc: Text): DecorationSet {
  const section = findSection(doc.toString(), 'Action items');
  if (!section) return Decoration.none;
  const buttons: Range<Decoration>[] = [];
  // Looks one character before the end, so that a following heading's line is not included. In an
  // empty section that would fall before the body, hence the maximum: with both at 40, it takes 40
  // and not 39.
  const last = doc.lineAt(Math.max(section.bodyStart, section.end - 1)).number;
  for (let number = doc.lineAt(section.bodyStart).number; number <= last; number++) {
    const line = doc.line(number);
    const title = parseActionItem(line.text);
    if (title) buttons.push(Decoration.widget({ widget: new CreateTaskWidget(number, title), side: 1 }).range(line.to));
  }
  return Decoration.set(buttons);
}

/** Keeps those buttons up to date while the note is written in. */
export function actionItemsExtension(): Extension {
  return decorateView(
    ({ state }) => actionItemDecorations(state.doc),
    ({ docChanged }) => docChanged,
  );
}
