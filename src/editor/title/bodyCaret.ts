import { syntaxTree } from '@codemirror/language';
import type { EditorView } from '@codemirror/view';
import { markdownNodeNames } from '../dialect/nodeNames';
import { ownSelection } from '../text/showsSource';
import { bodyStart, titleField } from './titleField';

/**
 * Takes a caret that stands in hidden properties or a hidden title to the start of the text. False where commands must
 * not write: in properties that are shown, and in a text that is only read.
 */
export function ensureBodyCaret(view: EditorView): boolean {
  const { state } = view;
  if (state.readOnly) return false;
  const title = state.field(titleField, false);
  if (!title) return true;
  const { frontmatter, heading, revealed } = title;
  const caret = state.selection.main.head;
  // Properties with nothing behind them are always shown, and the field knows of none.
  const first = syntaxTree(state).topNode.firstChild;
  const isInProperties = first?.name === markdownNodeNames.frontmatter && caret <= first.to;
  if (isInProperties && (!frontmatter || revealed)) return false;
  const isInTitle = heading !== null && caret >= heading.from && caret <= heading.to;
  if (isInProperties || isInTitle) {
    view.dispatch({ selection: { anchor: bodyStart(state) }, annotations: ownSelection.of(true) });
  }
  return true;
}
