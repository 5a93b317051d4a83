import type { EditorState, Text } from '@codemirror/state';
import { type EditorView, WidgetType } from '@codemirror/view';
import type { SyntaxNode } from '../dialect/noteParser';

/** Where the line with the closing marks of a code block begins; null for a block that is still open. */
export function closingFenceLine(doc: Text, fence: SyntaxNode): number | null {
  const last = fence.lastChild;
  if (last?.name !== 'CodeMark' || last.from <= doc.lineAt(fence.from).to) return null;
  return doc.lineAt(last.from).from;
}

/** The code in the block at a position, without the marks of the quote or list that it stands in. Null outside of one. */
export function fenceBodyForCopy(_state: EditorState, _position: number): string | null {
  return null;
}

/** The language of a code block, and the button that copies it. */
export class FenceTools extends WidgetType {
  constructor(readonly lang: string) {
    super();
  }

  override toDOM(_view: EditorView): HTMLElement {
    return document.createElement('span');
  }
}
