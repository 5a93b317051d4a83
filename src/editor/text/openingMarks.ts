import { syntaxTree } from '@codemirror/language';
import type { EditorState, Line } from '@codemirror/state';
import { markdownNodeNames } from '../dialect/nodeNames';
import type { SyntaxNode } from '../dialect/noteParser';
import { writtenLine } from './invisibleCharacters';
import { blanksAfter } from './lineRanges';

/** Whether a mark makes its line what it is: letters before it would make plain text of that. */
function opensLine({ name, parent }: SyntaxNode): boolean {
  if (name === 'HeaderMark') return parent?.name.startsWith('ATX') ?? false;
  return name === 'ListMark' || name === 'TaskMarker' || name === 'QuoteMark';
}

/** The marks that a line begins with, such as "> - [ ]": where the last one ends, and where the text behind it begins. */
export function openingMarks(state: EditorState, line: Line): { readonly end: number; readonly text: number } | null {
  let end = writtenLine(state.doc, line).from;
  const start = end;
  for (;;) {
    const text = blanksAfter(line, end);
    const node = syntaxTree(state).resolveInner(text, 1);
    if (node.from !== text || node.to === text || !opensLine(node)) return end === start ? null : { end, text };
    end = node.to;
  }
}

/** Where the words of a line end: before the mark that closes its heading or names its block. */
export function wordsEnd(state: EditorState, position: number): number {
  const { from, to } = writtenLine(state.doc, state.doc.lineAt(position));
  const { name, from: mark, prevSibling, parent } = syntaxTree(state).resolveInner(to, -1);
  const closesHeading = name === 'HeaderMark' && prevSibling !== null && parent?.name.startsWith('ATX');
  if (name !== markdownNodeNames.blockId && !closesHeading) return to;
  return from + state.sliceDoc(from, mark).trimEnd().length;
}
