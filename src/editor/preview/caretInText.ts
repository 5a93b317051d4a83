import { syntaxTree } from '@codemirror/language';
import { EditorState, type Line } from '@codemirror/state';
import { parseNestedCalloutHeader } from '../dialect/calloutHeader';
import { blanksAfter, moveCarets } from './lineRanges';

const openingMarks = new Set(['HeaderMark', 'QuoteMark', 'ListMark', 'TaskMarker']);

/** Where the marks that open a line are over, with the blanks behind them: "## ", "> - [ ] ". */
function openingMarksEnd(state: EditorState, line: Line): number {
  let end = line.from;
  for (;;) {
    const start = blanksAfter(line, end);
    const mark = syntaxTree(state).resolveInner(start, 1);
    if (!openingMarks.has(mark.name) || mark.from !== start || mark.to > line.to) return end;
    end = blanksAfter(line, mark.to);
  }
}

/** The same with the mark of a callout's kind, where a title follows it. */
function titleStart(line: Line, marksEnd: number): number {
  const callout = parseNestedCalloutHeader(line.text);
  const start = callout ? blanksAfter(line, line.from + callout.header.headerEnd) : marksEnd;
  return line.text.slice(start - line.from).trim() ? start : marksEnd;
}

/**
 * The marks that open a line take no room, so the place before them looks like the one behind them. There, a letter would
 * make plain text of a list item. A caret that comes to the line therefore goes to its text; one step further back leads
 * before the marks, as it takes to put a line above.
 */
export const caretInText = EditorState.transactionFilter.of((tr) => {
  if (!tr.selection || tr.docChanged || !tr.isUserEvent('select')) return tr;
  const before = tr.startState.selection.main.head;
  const selection = moveCarets(tr.selection, (caret) => {
    const line = tr.startState.doc.lineAt(caret);
    const end = openingMarksEnd(tr.startState, line);
    if (caret > end) return caret;
    if (tr.isUserEvent('select.pointer')) return titleStart(line, end);
    return caret === 0 || (caret === line.from && before === end) ? caret : end;
  });
  return selection ? [tr, { selection }] : tr;
});
