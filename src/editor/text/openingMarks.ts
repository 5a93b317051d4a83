import { syntaxTree } from '@codemirror/language';
import type { EditorState, Line } from '@codemirror/state';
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
