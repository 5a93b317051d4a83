import { syntaxTree } from '@codemirror/language';
import type { EditorState } from '@codemirror/state';
import type { SyntaxNode } from '../dialect/noteParser';

/** The innermost node of one of these names around a position. The side says which node counts where two meet. */
export function enclosing(
  state: EditorState,
  position: number,
  side: -1 | 0 | 1,
  ...names: readonly string[]
): SyntaxNode | null {
  let node: SyntaxNode | null = syntaxTree(state).resolveInner(position, side);
  while (node && !names.includes(node.name)) node = node.parent;
  return node;
}
