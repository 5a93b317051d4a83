import { type EditorState, Transaction } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { widgetClass } from '../preview/previewClasses';
import { enclosing } from '../text/enclosing';
import { lineBelow, putLineBelow } from '../text/lineBelow';

/** The line ends between the last block of a note and words that are to stand below it. */
function gapBelow(state: EditorState, last: Element): string {
  const { doc } = state;
  const isBlank = doc.lines > 1 && doc.line(doc.lines).text.trim() === '';
  const line = doc.line(doc.lines - (isBlank ? 1 : 0));
  const block = enclosing(state, line.from + line.text.trimEnd().length, -1, 'Table', 'FencedCode', 'HorizontalRule');
  // Right below a table, words would be one more row.
  if (isBlank) return block?.name === 'Table' ? '\n' : '';
  const isOpen = block?.name === 'FencedCode' && block.getChildren('CodeMark').length < 2;
  return (block && !isOpen) || last.matches(`.${widgetClass.block}, .orvu-w-filler`) ? '\n\n' : '';
}

/**
 * Who taps below a table, a picture, code or a rule that ends a note gets an empty line there: the browser would put the caret
 * into the block, or leave it where it was. The file gets the line with the first words on it.
 */
export function tapBelow(view: EditorView, { target, clientY }: MouseEvent): boolean {
  const { contentDOM, state } = view;
  const last = contentDOM.lastElementChild;
  const isBelow = target === contentDOM && last !== null && clientY > last.getBoundingClientRect().bottom;
  const canWrite = state.facet(EditorView.editable) && state.field(lineBelow, false) !== undefined;
  const insert = isBelow && canWrite ? gapBelow(state, last) : '';
  if (insert === '') return false;
  const from = state.doc.length;
  view.dispatch({
    changes: { from, insert },
    selection: { anchor: from + insert.length },
    effects: putLineBelow.of(from),
    // There is nothing to undo yet, and what was undone can still come back.
    annotations: Transaction.addToHistory.of(false),
    scrollIntoView: true,
    userEvent: 'input',
  });
  view.focus();
  return true;
}
