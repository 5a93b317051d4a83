import { EditorView } from '@codemirror/view';
import { currentEditorView } from './currentEditor';

/** The editor that commands act on: the one of a note inside the open one, while somebody writes there. */
export function writtenEditorView(): EditorView | null {
  const view = currentEditorView();
  const written = document.activeElement?.closest<HTMLElement>('.cm-editor');
  return view && written && view.dom.contains(written) ? EditorView.findFromDOM(written) : view;
}
