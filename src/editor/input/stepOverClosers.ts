import { language, syntaxTree } from '@codemirror/language';
import { type EditorState, type Extension, MapMode, Prec, StateField, type Transaction } from '@codemirror/state';
import { EditorView, keymap } from '@codemirror/view';
import { writtenLine } from '../text/invisibleCharacters';

/** Brackets that `closeBrackets` has completed: where the opening one stands, and the closing one. */
interface Pair {
  readonly open: number;
  readonly close: number;
}

const completions = new Set(['()', '[]', '{}', '""']);

function pairsMadeBy(tr: Transaction): Pair[] {
  const pairs: Pair[] = [];
  if (!tr.isUserEvent('input.type')) return pairs;
  tr.changes.iterChanges((_fromA, _toA, from, _to, text) => {
    if (text.length === 2 && completions.has(text.toString())) pairs.push({ open: from, close: from + 1 });
  });
  return pairs;
}

/** The completed pairs that the caret hasn't left since. */
const openPairs = StateField.define<readonly Pair[]>({
  create: () => [],
  update(pairs, tr) {
    const { head } = tr.newSelection.main;
    const moved = pairs.flatMap((pair) => {
      const open = tr.changes.mapPos(pair.open, 1, MapMode.TrackAfter);
      const close = tr.changes.mapPos(pair.close, 1, MapMode.TrackAfter);
      return open === null || close === null ? [] : { open, close };
    });
    return [...moved, ...pairsMadeBy(tr)].filter(({ open, close }) => open < head && head <= close);
  },
});

/** The completed bracket that a typed one stands for: only white space lies between it and the caret. */
function closerAhead(state: EditorState, caret: number, typed: string): number | null {
  const close = state.field(openPairs).at(-1)?.close;
  if (close === undefined || state.sliceDoc(close, close + 1) !== typed) return null;
  return state.sliceDoc(caret, close).trim() === '' ? close : null;
}

const typeCloser = EditorView.inputHandler.of((view, from, to, text) => {
  const { state } = view;
  const { main, ranges } = state.selection;
  if (view.composing || state.readOnly || ranges.length > 1 || !main.empty || from !== main.head || to !== from)
    return false;
  const close = closerAhead(state, from, text);
  if (close === null) return false;
  const line = state.doc.lineAt(from);
  // A line that was begun for the bracket goes: the bracket has its own, with the right indentation.
  const gone = line.text.trim() === '' ? { from: line.from, to: state.doc.lineAt(close).from } : { from, to: close };
  const anchor = close + 1 - (gone.to - gone.from);
  view.dispatch({ changes: gone, selection: { anchor }, scrollIntoView: true, userEvent: 'input.type' });
  return true;
});

function isInProse(state: EditorState, { open }: Pair): boolean {
  return state.facet(language)?.name === 'markdown' && !/Code/.test(syntaxTree(state).resolveInner(open, 1).name);
}

/** In a sentence, ":(" is no bracket, and one that is still open at the end of a line was never meant to be closed. */
function isLeftover(state: EditorState, pair: Pair, isLineEnd: boolean): boolean {
  const { open, close } = pair;
  const { head } = state.selection.main;
  return (
    isInProse(state, pair) &&
    /[)"]/.test(state.sliceDoc(close, close + 1)) &&
    close === head &&
    (isLineEnd || open === head - 1)
  );
}

const dropByBlank = EditorView.inputHandler.of((view, from, to, text) => {
  const pair = view.state.field(openPairs).at(-1);
  if (text !== ' ' || from !== to || !pair || !isLeftover(view.state, pair, false)) return false;
  view.dispatch({
    changes: { from, to: from + 1, insert: ' ' },
    selection: { anchor: from + 1 },
    userEvent: 'input.type',
  });
  return true;
});

function dropAtLineEnd(view: EditorView): boolean {
  const { state } = view;
  const pair = state.field(openPairs).at(-1);
  const isLast = pair && state.sliceDoc(pair.close + 1, state.doc.lineAt(pair.close).to).trim() === '';
  if (isLast && isLeftover(state, pair, true)) {
    view.dispatch({ changes: { from: pair.close, to: pair.close + 1 }, userEvent: 'delete' });
  }
  return false;
}

/** A link that was begun at the end of a line is whole with it: the next line comes below, and not within. */
function leaveLink(view: EditorView): boolean {
  const { state } = view;
  const { head } = state.selection.main;
  const pairs = state.field(openPairs);
  const inner = pairs.at(-1);
  const end = writtenLine(state.doc, state.doc.lineAt(head)).to;
  const isTyped = [head, head + 1].every((at) => pairs.some(({ close }) => close === at));
  if (inner && isTyped && state.sliceDoc(head, end) === ']]' && isInProse(state, inner)) {
    view.dispatch({ selection: { anchor: end } });
  }
  return false;
}

/**
 * A closing bracket that is typed by hand takes the place of the one that was completed, also at the end of a block.
 * CodeMirror's `closeBrackets` forgets its bracket once the caret is on another line, and would leave two.
 */
export const stepOverClosers: Extension = [
  openPairs,
  typeCloser,
  dropByBlank,
  Prec.highest(keymap.of([{ key: 'Enter', run: dropAtLineEnd }])),
  // After suggestions: Enter takes the chosen one, unless it has only just come.
  Prec.high(keymap.of([{ key: 'Enter', run: leaveLink }])),
];
