import { ensureSyntaxTree, syntaxTree } from '@codemirror/language';
import type { EditorState, Text } from '@codemirror/state';
import type { SyntaxNode } from '../dialect/noteParser';
import { indentOf } from './indentation';

/** What a line is to the lists around it. */
export interface ListLine {
  readonly indent: string;
  readonly words: string;
  /** The item that begins with the line, and the one that it stands in. */
  readonly item: SyntaxNode | null;
  readonly around: SyntaxNode | null;
  /** Whether it goes on with the text above, or is code by its indentation alone. */
  readonly goesOn: boolean;
  /** Whether the next line may go on with it: not with code or a heading. */
  readonly isOpen: boolean;
}

/** What comes before a node, past the marks of a quote around it. */
export function nodeBefore({ prevSibling }: SyntaxNode): SyntaxNode | null {
  return prevSibling?.name === 'QuoteMark' ? nodeBefore(prevSibling) : prevSibling;
}

/** The innermost item that a node is in, or is. */
function itemAround(node: SyntaxNode | null): SyntaxNode | null {
  return !node || node.name === 'ListItem' ? node : itemAround(node.parent);
}

function readListLine(doc: Text, tree: ReturnType<typeof syntaxTree>, number: number): ListLine {
  const { from, text } = doc.line(number);
  const indent = indentOf(text);
  let node: SyntaxNode = tree.resolve(from + indent.length, 1);
  const item = node.name === 'ListMark' ? node.parent : null;
  while (node.parent && !node.type.is('LeafBlock') && !node.type.is('BlockContext')) node = node.parent;
  const isLeaf = node.type.is('LeafBlock');
  return {
    indent,
    words: text.slice(indent.length),
    item,
    around: itemAround(item ? item.parent : node),
    goesOn: node.name === 'CodeBlock' || (isLeaf && node.from < from),
    isOpen: !isLeaf || ['Paragraph', 'Task', 'Table'].includes(node.name),
  };
}

/**
 * Reads lines by their numbers. Right after another key, the syntax tree may end with the screen: it grows with what is read,
 * however long that takes, since half a list is none.
 */
export function listLinesOf(state: EditorState): (number: number) => ListLine {
  let tree = syntaxTree(state);
  let ahead = 50_000;
  return (number) => {
    const { to } = state.doc.line(number);
    // The last line of half a tree may lack its item.
    if (tree.length <= to) {
      tree = ensureSyntaxTree(state, Math.min(to + ahead, state.doc.length), Number.POSITIVE_INFINITY) ?? tree;
      ahead *= 2;
    }
    return readListLine(state.doc, tree, number);
  };
}

/** The number of the line above another one, or of the one that begins the outermost item there. */
export function listStartAbove(doc: Text, lineAt: (number: number) => ListLine, number: number): number {
  let above = Math.max(1, number - 1);
  while (above > 1 && !lineAt(above).words) above--;
  const { item, around } = lineAt(above);
  let outermost = item ?? around;
  for (let node = outermost; node; node = itemAround(node.parent)) outermost = node;
  return outermost ? doc.lineAt(outermost.from).number : above;
}
