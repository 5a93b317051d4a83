import { forceParsing } from '@codemirror/language';
import type { EditorView } from '@codemirror/view';
import { onTestFinished } from 'vitest';
import { createEditor, type EditorOptions } from '../../src/editor/setup/createEditor';

/** Opens an editor until the test is over, with its text read to the end however busy the machine is. */
export function testEditor(options: Omit<EditorOptions, 'parent' | 'editable'> & { editable?: boolean }): EditorView {
  const { view, destroy } = createEditor({ editable: true, parent: document.body, ...options });
  onTestFinished(destroy);
  forceParsing(view, view.state.doc.length, 10_000);
  return view;
}
