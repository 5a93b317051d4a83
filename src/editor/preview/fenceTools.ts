import type { EditorState, Text } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { copyToClipboard } from '../../shared/copyToClipboard';
import { newElement } from '../../shared/html/newElement';
import { makeIconButton } from '../../shared/icons/iconButton';
import type { SyntaxNode } from '../dialect/noteParser';
import { enclosing } from '../text/enclosing';
import { KeyedWidget } from '../text/KeyedWidget';

/** Where the line with the closing marks of a code block begins; null for a block that is still open. */
export function closingFenceLine(doc: Text, fence: SyntaxNode): number | null {
  const last = fence.lastChild;
  if (last?.name !== 'CodeMark' || last.from <= doc.lineAt(fence.from).to) return null;
  return doc.lineAt(last.from).from;
}

/** The code in the block at a position, without the marks of the quote or list that it stands in. Null outside of one. */
export function fenceBodyForCopy(state: EditorState, position: number): string | null {
  const { doc } = state;
  const fence = enclosing(state, position, -1, 'FencedCode');
  if (!fence) return null;
  const opening = doc.lineAt(fence.from);
  const closing = closingFenceLine(doc, fence);
  const body = doc.sliceString(opening.to + 1, closing === null ? fence.to : closing - 1).replace(/\r(?=\n|$)/g, '');
  const indent = fence.from - opening.from;
  return indent ? body.replace(new RegExp(`^[ \\t>]{1,${indent}}`, 'gm'), '') : body;
}

/** The language of a code block, and the button that copies it. */
export class FenceTools extends KeyedWidget {
  constructor(readonly lang: string) {
    super([lang]);
  }

  override toDOM(view: EditorView): HTMLElement {
    const element = newElement('span', { className: 'orvu-fence-tools' });
    if (this.lang) element.append(newElement('span', { className: 'orvu-fence-lang' }, this.lang));
    const copy = () => {
      const code = fenceBodyForCopy(view.state, view.posAtDOM(element));
      if (code !== null) void copyToClipboard(code);
    };
    element.append(makeIconButton('copy', 'Copy code', copy, 'orvu-btn mod-sm mod-ghost mod-icon orvu-fence-copy'));
    return element;
  }
}
