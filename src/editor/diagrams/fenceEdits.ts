import { isolateHistory } from '@codemirror/commands';
import { ensureSyntaxTree } from '@codemirror/language';
import type { ChangeSpec } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import type { SyntaxNode } from '../dialect/noteParser';

/** The longest that a press waits until a long text has been read as far as its block. */
const parseBudgetMs = 1000;

/** The code block that a widget draws, whether it stands in its place or below it. */
export function fenceOf(view: EditorView, widget: HTMLElement): SyntaxNode | null {
  const { state } = view;
  const position = view.posAtDOM(widget);
  const tree = ensureSyntaxTree(state, Math.min(position + 1, state.doc.length), parseBudgetMs);
  if (!tree) return null;
  for (const side of [1, -1] as const) {
    for (let node: SyntaxNode | null = tree.resolveInner(position, side); node; node = node.parent) {
      if (node.name === 'FencedCode') return node;
    }
  }
  return null;
}

/** Puts the caret into the source, which the editor then shows. */
export function editFence(view: EditorView, widget: HTMLElement): void {
  const fence = fenceOf(view, widget);
  if (!fence) return;
  const { doc } = view.state;
  const anchor = fence.getChild('CodeText')?.from ?? Math.min(doc.lineAt(fence.from).to + 1, doc.length);
  view.focus();
  view.dispatch({ selection: { anchor }, scrollIntoView: true, userEvent: 'select' });
}

/** What stands before the block in its line: the marks of quotes and lists. */
function marksBefore(view: EditorView, fence: SyntaxNode): string {
  const { doc } = view.state;
  return doc.sliceString(doc.lineAt(fence.from).from, fence.from);
}

/** Writes the block a second time below itself, in the same quote or list item. */
export function duplicateFence(view: EditorView, widget: HTMLElement): void {
  const fence = fenceOf(view, widget);
  if (!fence) return;
  const { doc } = view.state;
  const marks = marksBefore(view, fence).replace(/[^>\s]/g, ' ');
  const [opening, closing] = fence.getChildren('CodeMark');
  // A block that is still open would take the copy in.
  const end = opening && !closing ? `\n${marks}${doc.sliceString(opening.from, opening.to)}` : '';
  const copy = `${end}\n${marks.trimEnd()}\n${marks}${doc.sliceString(fence.from, fence.to)}`;
  change(view, { from: fence.to, insert: copy }, 'input.format');
}

export function deleteFence(view: EditorView, widget: HTMLElement): void {
  const fence = fenceOf(view, widget);
  if (!fence) return;
  const marks = marksBefore(view, fence);
  change(view, { from: marks.trim() ? fence.from : fence.from - marks.length, to: fence.to }, 'delete');
}

/** One step for undoing, whatever was written right before or after. */
function change(view: EditorView, changes: ChangeSpec, userEvent: string): void {
  view.dispatch({ changes, userEvent, annotations: isolateHistory.of('full') });
}
