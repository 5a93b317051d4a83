import { insertNewline } from '@codemirror/commands';
import { insertNewlineContinueMarkupCommand } from '@codemirror/lang-markdown';
import {
  type ChangeSpec,
  countColumn,
  type EditorState,
  type StateCommand,
  type Transaction,
  type TransactionSpec,
} from '@codemirror/state';
import { enclosing } from '../text/enclosing';
import { writtenLine } from '../text/invisibleCharacters';
import { blanksAfter, moveCarets } from '../text/lineRanges';
import { wordsEnd } from '../text/openingMarks';
import { tidyLists } from './tidyLists';

/** CodeMirror would move a second item a line down first, and leave the list only with a third Enter. */
const goOn = insertNewlineContinueMarkupCommand({ nonTightLists: false });

/** Whether an edit has taken the mark from an empty item and left its line blank, right below the item before it. */
function leavesList({ startState, newSelection, newDoc }: Transaction): boolean {
  const line = newDoc.lineAt(newSelection.main.head);
  const isNewBlank = isBlank(line.text) && newDoc.lines <= startState.doc.lines;
  if (newSelection.ranges.length > 1 || line.number === 1 || !isNewBlank) return false;
  return !isBlank(newDoc.line(line.number - 1).text) && enclosing(startState, line.from - 1, -1, 'ListItem') !== null;
}

/** The marks of a quote around a list are no words. */
const isBlank = (text: string) => !/[^\s>]/.test(text);

/** Right below words, a number that goes on with a list is one of them, and a rule makes a heading of them. */
const needsGapAbove = /^[\s>]*(?:\d+[.)]\s|(?:-+|=+)\s*$)/;

/** Blank lines that keep the next words apart from the list around them. */
function addGaps({ newSelection, newDoc }: Transaction, lineBreak: string): TransactionSpec {
  const { head } = newSelection.main;
  const { from, number } = newDoc.lineAt(head);
  const marks = newDoc.sliceString(from, head);
  const gap = marks.trimEnd();
  const above = gap + lineBreak + marks;
  const isGapBelow = number < newDoc.lines && needsGapAbove.test(newDoc.line(number + 1).text);
  return {
    changes: { from, to: head, insert: isGapBelow ? above + lineBreak + gap : above },
    selection: { anchor: from + above.length },
    sequential: true,
  };
}

/** A new item stands as far in as the one above it, and by the same characters. CodeMirror would write blanks for tabs. */
function indentAlike({ startState, newSelection, newDoc }: Transaction): TransactionSpec[] {
  const line = newDoc.lineAt(newSelection.main.head);
  if (newSelection.ranges.length > 1 || newDoc.lines === startState.doc.lines) return [];
  const indent = indentOf(newDoc.line(line.number - 1).text);
  const own = indentOf(line.text);
  if (own === indent || countColumn(own, 4) !== countColumn(indent, 4)) return [];
  return [{ changes: { from: line.from, to: line.from + own.length, insert: indent }, sequential: true }];
}

const indentOf = (text: string) => /^[ \t]*/.exec(text)?.[0] ?? '';

/** An item that stays behind without words keeps the blank that makes an item of what is written there. */
function keepBlanks({ startState, changes }: Transaction): TransactionSpec {
  const blanks: ChangeSpec[] = [];
  changes.iterChanges((from, _, start, __, inserted) => {
    if (inserted.lines > 1 && enclosing(startState, from, -1, 'ListMark', 'TaskMarker'))
      blanks.push({ from: start, insert: ' ' });
  });
  return { changes: blanks, sequential: true };
}

/** Behind the blanks that a caret among words stands before. CodeMirror takes away only those before the caret. */
function skipBlanks({ doc }: EditorState, caret: number): number {
  const line = doc.lineAt(caret);
  return isBlank(line.text.slice(0, caret - line.from)) ? caret : blanksAfter(line, caret);
}

/**
 * Enter in a list or a quote goes on with it. On an empty item it ends the list, with a blank line: what is written right
 * below an item belongs to that.
 */
export const continueMarkup: StateCommand = ({ state, dispatch }) => {
  const selection = moveCarets(state.selection, (caret) => skipBlanks(state, caret)) ?? state.selection;
  return goOn({
    state: state.update({ selection, filter: false }).state,
    dispatch(tr) {
      const { changes, newSelection } = tr;
      const more = leavesList(tr) ? [addGaps(tr, state.lineBreak)] : [...indentAlike(tr), keepBlanks(tr)];
      const edit = { changes, selection: newSelection, scrollIntoView: true, userEvent: 'input' };
      dispatch(tidyLists(state.update(edit, ...more)));
    },
  });
};

const headings = [1, 2, 3, 4, 5, 6].map((level) => `ATXHeading${level}`);

/**
 * Enter before the words of a heading leaves its mark with them, as if it were pressed before that. Behind the words of a
 * line it leaves there what closes its heading or names its block.
 */
export const keepMarks: StateCommand = ({ state, dispatch }) => {
  const { head, empty } = state.selection.main;
  const line = state.doc.lineAt(head);
  const mark = enclosing(state, head, 1, ...headings)?.firstChild;
  const isBefore = mark && blanksAfter(line, mark.to) === head && /\S/.test(line.text.slice(head - line.from));
  const isBehind = head >= wordsEnd(state, head);
  const place = isBefore ? mark.from : isBehind ? writtenLine(state.doc, line).to : head;
  if (place === head || !empty || state.selection.ranges.length > 1) return false;
  const there = {
    state: state.update({ selection: { anchor: place }, filter: false }).state,
    dispatch({ changes, newSelection }: Transaction) {
      const selection = isBefore ? { anchor: changes.mapPos(head) } : newSelection;
      dispatch(state.update({ changes, selection, scrollIntoView: true, userEvent: 'input' }));
    },
  };
  return continueMarkup(there) || insertNewline(there);
};

/** Enter in a code block stays in the item and in the quote that the block stands in. */
export const stayInFence: StateCommand = ({ state, dispatch }) => {
  const { doc, selection, lineBreak } = state;
  const fence = enclosing(state, selection.main.head, -1, 'FencedCode');
  const opening = doc.lineAt(fence?.from ?? 0);
  const line = doc.lineAt(selection.main.head);
  const marks = fence ? doc.sliceString(opening.from, fence.from).replace(/[^\s>]/g, ' ') : '';
  // Between blanks alone, the code's own language knows how far in the next line stands.
  if (!marks || (line.from !== opening.from && !marks.includes('>')) || selection.ranges.length > 1) return false;
  const blanks = line.from === opening.from ? '' : indentOf(line.text.slice(marks.length));
  const edit = state.replaceSelection(lineBreak + marks + blanks);
  dispatch(state.update(edit, { scrollIntoView: true, userEvent: 'input' }));
  return true;
};
