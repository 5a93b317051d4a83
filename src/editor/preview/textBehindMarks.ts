import { EditorSelection, EditorState, type Extension, Prec } from '@codemirror/state';
import { type EditorView, keymap } from '@codemirror/view';
import { moveCarets } from '../text/lineRanges';
import { openingMarks } from '../text/openingMarks';

/**
 * The marks that make a line a heading, a task or a quote take no room, so a caret before them seems to stand at the text.
 * What is written there would break them. Only an arrow key gets there, from the first letter on.
 */
const stepOverMarks = EditorState.transactionFilter.of((tr) => {
  if (!tr.selection || tr.docChanged || !tr.isUserEvent('select')) return tr;
  const { doc, selection } = tr.startState;
  const selected = moveCarets(tr.selection, (caret) => {
    const line = doc.lineAt(caret);
    const marks = openingMarks(tr.startState, line);
    const isOnItsWay = caret === line.from && selection.main.head === marks?.text;
    return marks && caret <= marks.end && !isOnItsWay ? marks.text : caret;
  });
  return selected ? [tr, { selection: selected }] : tr;
});

const goToText = (extend: boolean) => (view: EditorView) => {
  const { doc, selection } = view.state;
  const { main, ranges } = selection;
  const marks = openingMarks(view.state, doc.lineAt(main.head));
  if (!marks || ranges.length > 1 || view.moveToLineBoundary(main, false).head > marks.text) return false;
  const caret = extend ? EditorSelection.range(main.anchor, marks.text) : EditorSelection.cursor(marks.text);
  view.dispatch({ selection: caret, scrollIntoView: true, userEvent: 'select' });
  return true;
};

/** Has the text of a line begin behind the marks that open it. */
export const textBehindMarks: Extension = [
  stepOverMarks,
  Prec.high(keymap.of([{ key: 'Home', mac: 'Cmd-ArrowLeft', run: goToText(false), shift: goToText(true) }])),
];
