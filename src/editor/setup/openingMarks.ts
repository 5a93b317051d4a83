import { syntaxTree } from '@codemirror/language';
import type { EditorState, Line } from '@codemirror/state';
import type { SyntaxNode } from '../dialect/noteParser';
import { blanksAfter } from '../text/lineRanges';

const names = new Set(['HeaderMark', 'QuoteMark', 'ListMark', 'TaskMarker']);

/** The marks that open a line: "## ", "> - [ ] ". */
export interface OpeningMarks {
  readonly marks: readonly SyntaxNode[];
  /** Where they are over, with the blanks behind them. */
  readonly end: number;
}

export function openingMarks(state: EditorState, line: Line): OpeningMarks {
  const marks: SyntaxNode[] = [];
  let end = line.from;
  for (;;) {
    const start = blanksAfter(line, end);
    const mark = syntaxTree(state).resolveInner(start, 1);
    if (!names.has(mark.name) || mark.from !== start || mark.to > line.to) return { marks, end };
    marks.push(mark);
    end = blanksAfter(line, mark.to);
  }
}
