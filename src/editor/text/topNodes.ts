import type { syntaxTree } from '@codemirror/language';
import type { SyntaxNode } from '../dialect/noteParser';

/**
 * The paragraphs, lists and other blocks of a note that lie between two positions or touch them. A tree's own `iterate` would
 * walk through all that stands before them, at each letter.
 */
export function* topNodes(tree: ReturnType<typeof syntaxTree>, from: number, to: number): Generator<SyntaxNode> {
  for (let node = tree.topNode.childAfter(from - 1); node && node.from <= to; node = node.nextSibling) yield node;
}
