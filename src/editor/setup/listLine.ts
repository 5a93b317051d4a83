import { syntaxTree } from '@codemirror/language';
import type { EditorState } from '@codemirror/state';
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
}

/** What comes before a node, past the marks of a quote around it. */
export function nodeBefore({ prevSibling }: SyntaxNode): SyntaxNode | null {
  return prevSibling?.name === 'QuoteMark' ? nodeBefore(prevSibling) : prevSibling;
}

/** The innermost item that a node is in, or is. */
function itemAround(node: SyntaxNode | null): SyntaxNode | null {
  return !node || node.name === 'ListItem' ? node : itemAround(node.parent);
}

/** Reads the line with a number. */
export function readListLine(state: EditorState, number: number): ListLine {
  const { from, text } = state.doc.line(number);
  const indent = indentOf(text);
  let node: SyntaxNode = syntaxTree(state).resolve(from + indent.length, 1);
  const item = node.name === 'ListMark' ? node.parent : null;
  while (node.parent && !node.type.is('LeafBlock') && !node.type.is('BlockContext')) node = node.parent;
  return {
    indent,
    words: text.slice(indent.length),
    item,
    around: itemAround(item ? item.parent : node),
    goesOn: node.name === 'CodeBlock' || (node.type.is('LeafBlock') && node.from < from),
  };
}

/** The number of the line above another one, or of the one that begins the outermost item there. */
export function listStartAbove(state: EditorState, number: number): number {
  if (number === 1) return 1;
  const { words, item, around } = readListLine(state, number - 1);
  if (!words) return listStartAbove(state, number - 1);
  let outermost = item ?? around;
  for (let node = outermost; node; node = itemAround(node.parent)) outermost = node;
  return outermost ? state.doc.lineAt(outermost.from).number : number - 1;
}
