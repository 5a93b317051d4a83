import { syntaxTree } from '@codemirror/language';
import { type ChangeSpec, EditorState, type Extension, type Text, type Transaction } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { openingMarks } from '../setup/openingMarks';
import type { TextRange } from '../text/lineRanges';
import { hiddenAround } from './hiddenMarks';

/** The marks around a bold word, a link and the like. */
interface Pair {
  readonly opening: TextRange;
  readonly closing: TextRange;
}

/** Those that a range touches, the innermost first. */
function pairsAround(state: EditorState, { from, to }: TextRange): readonly Pair[] {
  const pairs: Pair[] = [];
  syntaxTree(state).iterate({
    from,
    to,
    enter: () => true,
    leave({ node: { firstChild, lastChild } }) {
      const opening = firstChild && hiddenAround(state, firstChild);
      const closing = lastChild && hiddenAround(state, lastChild);
      if (opening && closing && opening.to <= closing.from) pairs.push({ opening, closing });
    },
  });
  return pairs;
}

const holds = (outer: TextRange, inner: TextRange) => outer.from <= inner.from && outer.to >= inner.to;

/** Whether a range cuts into a mark. Whoever writes on an address is within one. */
const cuts = (range: TextRange, mark: TextRange) =>
  range.from < mark.to && range.to > mark.from && !(holds(mark, range) && !holds(range, mark));

/** What goes when a range is deleted, and the marks in it that have to stay, since their other half does. */
function deletionOf(state: EditorState, range: TextRange, isReplaced: boolean) {
  const stay: TextRange[] = [];
  let gone = range;
  for (const { opening, closing } of pairsAround(state, range)) {
    const [opens, closes] = [cuts(gone, opening), cuts(gone, closing)];
    const isEmpty = gone.from <= opening.to && gone.to >= closing.from;
    if (isEmpty && (opens || closes || !isReplaced)) {
      gone = { from: Math.min(gone.from, opening.from), to: Math.max(gone.to, closing.to) };
    } else if (opens !== closes) stay.push(opens ? opening : closing);
  }
  return { gone, stay: stay.sort((a, b) => a.from - b.from) };
}

/** The one change of a transaction that deletes what was selected or the word beside the caret, or writes over it. */
function replacement(tr: Transaction): { readonly from: number; readonly to: number; readonly text: Text } | null {
  const { from, to, empty } = tr.startState.selection.main;
  if (!tr.docChanged || !(tr.isUserEvent('delete') || tr.isUserEvent('input'))) return null;
  let found: { from: number; to: number; text: Text } | null = null;
  let count = 0;
  tr.changes.iterChanges((start, end, _fromB, _toB, text) => {
    count += 1;
    const isWord = empty && text.length === 0 && end > start + 1 && (start === from || end === from);
    if (isWord || (!empty && start === from && end === to)) found = { from: start, to: end, text };
  });
  return count === 1 ? found : null;
}

/**
 * Whoever selects text selects what is seen of it. Of bold words and links that are deleted in part, the rest stays bold
 * and a link; of those that are deleted whole, no marks stay behind.
 */
const keepPairs = EditorState.transactionFilter.of((tr) => {
  const change = replacement(tr);
  if (!change) return tr;
  const { gone, stay } = deletionOf(tr.startState, change, change.text.length > 0);
  if (stay.length === 0 && gone.from === change.from && gone.to === change.to) return tr;
  const changes: ChangeSpec[] = [{ from: gone.from, insert: change.text }];
  let from = gone.from;
  for (const mark of [...stay, { from: gone.to, to: gone.to }]) {
    if (mark.from > from) changes.push({ from, to: mark.from });
    from = Math.max(from, mark.to);
  }
  // Never in the middle of a mark that stays.
  const start = stay.find((mark) => mark.from < gone.from && mark.to > gone.from)?.to ?? gone.from;
  return { ...tr, changes, selection: { anchor: start + change.text.length } };
});

/** Selected text with both halves of its marks, and with those that open its first line where it has more lines. */
function copyOf(text: string, state: EditorState): string {
  const { main, ranges } = state.selection;
  if (main.empty || ranges.length > 1) return text;
  let { from, to } = main;
  let copy = text;
  for (const { opening, closing } of pairsAround(state, main)) {
    const [opens, closes] = [holds(main, opening), holds(main, closing)];
    if (opens === closes) continue;
    if (closes && closing.from === from) {
      copy = copy.slice(closing.to - from);
      from = closing.to;
    } else if (opens && opening.to === to) {
      copy = copy.slice(0, opening.from - to);
      to = opening.from;
    } else if (closes) copy = state.sliceDoc(opening.from, opening.to) + copy;
    else copy += state.sliceDoc(closing.from, closing.to);
  }
  const line = state.doc.lineAt(from);
  const { end } = openingMarks(state, line);
  return from === end && to > line.to ? state.sliceDoc(line.from, end) + copy : copy;
}

const listMark = /^[ \t]*(?:[-*+]|\d+[.)])(?:[ \t]+\[[ xX]\])?[ \t]+/;

/** Items that are written into an empty one take its mark for their first. */
function withoutSecondMark(text: string, state: EditorState): string {
  const { head } = state.selection.main;
  const { marks, end } = openingMarks(state, state.doc.lineAt(head));
  const isItem = head === end && marks.some(({ name }) => name === 'ListMark');
  return isItem ? text.replace(listMark, '') : text;
}

/** Has selections keep to the text that is seen, whatever marks lie at their ends. */
export const wholeMarks: Extension = [
  keepPairs,
  EditorView.clipboardOutputFilter.of(copyOf),
  EditorView.clipboardInputFilter.of(withoutSecondMark),
];
