import { EditorView } from '@codemirror/view';
import { isTypingTarget } from '../shared/keyboard';
import { currentEditorView } from './currentEditor';

/**
 * The editor that somebody writes in, wherever it lies: in the open note, inside that, or in a peek over it. Else that of
 * the open text; null while another field has the focus.
 */
export function writtenEditorView(): EditorView | null {
  const focused = document.activeElement;
  const written = focused?.closest<HTMLElement>('.cm-editor');
  if (written) return EditorView.findFromDOM(written);
  return isTypingTarget(focused) ? null : currentEditorView();
}
