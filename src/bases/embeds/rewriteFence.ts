import { isolateHistory } from '@codemirror/commands';
import type { Text } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { fenceOf } from '../../editor/diagrams/fenceEdits';
import type { SyntaxNode } from '../../editor/dialect/noteParser';

/** The change that gives a fence a new text, and the text as the fence then holds it. */
function bodyChange(doc: Text, fence: SyntaxNode, old: string, text: string) {
  const body = old.endsWith('\n') ? text : text.replace(/\n$/, '');
  const code = fence.getChild('CodeText');
  if (code) return { from: code.from, to: code.to, insert: body, body };
  const infoEnd = doc.lineAt(fence.from).to;
  const from = Math.min(infoEnd + 1, doc.length);
  return { from, to: from, insert: `${infoEnd === doc.length ? '\n' : ''}${body}\n`, body };
}

/**
 * Replaces the text of the fence that a widget draws, if it is still `old`; else says why not. `beforeWrite` hears of the
 * fence's new text before the editor draws it.
 */
export function rewriteFence(
  editor: EditorView,
  widget: HTMLElement,
  old: string,
  text: string,
  beforeWrite: (body: string) => void,
): string | null {
  const fence = editor.dom.contains(widget) ? fenceOf(editor, widget) : null;
  if (!fence) return 'The block moved; nothing was written.';
  if (!fence.parent?.type.isTop) {
    return 'This block sits inside a list or a quote, so it cannot be rewritten safely; nothing was written. Edit its source instead.';
  }
  const { doc } = editor.state;
  const { from, to, insert, body } = bodyChange(doc, fence, old, text);
  if (doc.sliceString(from, to) !== old) return 'The block changed while you were editing; nothing was written.';
  beforeWrite(body);
  editor.dispatch({ changes: { from, to, insert }, userEvent: 'input.base', annotations: isolateHistory.of('full') });
  return null;
}
