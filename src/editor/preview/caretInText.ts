import { syntaxTree } from '@codemirror/language';
import { EditorState, type Line } from '@codemirror/state';
import { parseNestedCalloutHeader } from '../dialect/calloutHeader';
import { openingMarks } from '../setup/openingMarks';
import { blanksAfter, moveCarets } from '../text/lineRanges';
import { beyondMarks, textEnd } from './hiddenMarks';

/** Where the title of a callout begins behind the mark of its kind; for other lines where their text does. */
function titleStart(line: Line, marksEnd: number): number {
  const callout = parseNestedCalloutHeader(line.text);
  const start = callout ? blanksAfter(line, line.from + callout.header.headerEnd) : marksEnd;
  return line.text.slice(start - line.from).trim() ? start : marksEnd;
}

/** Where the marks that open a line are over. Those of a code block in a quote or list are drawn as one with its marks. */
function openingEnd(state: EditorState, line: Line): number {
  const { end } = openingMarks(state, line);
  const fence = end > line.from ? syntaxTree(state).resolveInner(end, 1) : null;
  const isFence = fence?.name === 'CodeMark' && fence.parent?.name === 'FencedCode' && fence.from === end;
  return isFence ? blanksAfter(line, fence.to) : end;
}

/** What brings a caret to a place. */
interface Arrival {
  /** Where it was. */
  readonly before: number;
  readonly by: 'press' | 'edge' | 'step';
}

function placeInText(state: EditorState, caret: number, { before, by }: Arrival): number {
  const line = state.doc.lineAt(caret);
  const marksEnd = openingEnd(state, line);
  const start = titleStart(line, marksEnd);
  if (caret <= marksEnd) {
    // The kind of a callout stands on a card of its own.
    const isOnCard = before >= marksEnd && before < start;
    if (by === 'press' || (by === 'edge' && !isOnCard) || before < line.from || before > start) return start;
    return caret === line.from && before === marksEnd ? caret : marksEnd;
  }
  if (by === 'step' && before >= line.from && before <= line.to) return caret;
  if (beyondMarks(state, caret, -1) === start) return start;
  const end = textEnd(state, line);
  return caret > end || beyondMarks(state, caret, 1) === end ? end : caret;
}

/** The event of keys that lead to the edge of a line. */
export const selectEdge = 'select.edge';

/**
 * Marks take no room, so the place before them looks like the one behind them. Before those that open a line, a letter
 * would make plain text of a list item; within those that end it, what is written on would belong to the link. A caret
 * that comes to a line therefore goes to its text, and one that comes to its end behind all marks. One step further back
 * leads before the marks that open the line, as it takes to put another one above.
 */
export const caretInText = EditorState.transactionFilter.of((tr) => {
  if (!tr.selection || tr.docChanged || !tr.isUserEvent('select')) return tr;
  const before = tr.startState.selection.main.head;
  const by = tr.isUserEvent('select.pointer') ? 'press' : tr.isUserEvent(selectEdge) ? 'edge' : 'step';
  const selection = moveCarets(tr.selection, (caret) => placeInText(tr.startState, caret, { before, by }));
  return selection ? [tr, { selection }] : tr;
});
