import { syntaxTree } from '@codemirror/language';
import { EditorSelection, EditorState, type Extension, type Line, Prec } from '@codemirror/state';
import { type EditorView, keymap } from '@codemirror/view';
import { writtenLine } from '../text/invisibleCharacters';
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

const closers = /^(Emphasis|Strikethrough|Highlight|Code|Link|Wikilink)Mark$/;

/**
 * The end of a line, where nothing but marks that close its last words, and a hidden address, lies between: they take no
 * room either, so whoever goes to the end of a line would write within a link, or tear it with Enter.
 */
function lineEndBehind(state: EditorState, caret: number, line: Line): number {
  const end = writtenLine(state.doc, line).to;
  let place = caret;
  while (place < end) {
    const node = syntaxTree(state).resolveInner(place, 1);
    const isHidden = closers.test(node.name) || (node.name === 'URL' && node.parent?.name === 'Link');
    if (!isHidden || node.from < place || node.to > end || node.parent?.name === 'FencedCode') return caret;
    place = node.to;
  }
  return place;
}

const pressBehindMarks = EditorState.transactionFilter.of((tr) => {
  if (!tr.selection || tr.docChanged || !tr.isUserEvent('select.pointer')) return tr;
  const { doc, selection } = tr.startState;
  const selected = moveCarets(tr.selection, (caret) => {
    const line = doc.lineAt(caret);
    // On the line that is being written on, the marks can be seen.
    const isWrittenOn = selection.main.head >= line.from && selection.main.head <= line.to;
    return isWrittenOn && tr.startState.sliceDoc(caret, caret + 2) === ']('
      ? caret
      : lineEndBehind(tr.startState, caret, line);
  });
  return selected ? [tr, { selection: selected }] : tr;
});

const goToLineEnd = (extend: boolean) => (view: EditorView) => {
  const { main, ranges } = view.state.selection;
  if (ranges.length > 1) return false;
  const { head } = view.moveToLineBoundary(main, true);
  const end = lineEndBehind(view.state, head, view.state.doc.lineAt(head));
  if (end === head) return false;
  const caret = extend ? EditorSelection.range(main.anchor, end) : EditorSelection.cursor(end);
  view.dispatch({ selection: caret, scrollIntoView: true, userEvent: 'select' });
  return true;
};

/** Has the text of a line begin behind the marks that open it, and the line end behind those that close its last words. */
export const textBehindMarks: Extension = [
  stepOverMarks,
  pressBehindMarks,
  Prec.high(
    keymap.of([
      { key: 'Home', mac: 'Cmd-ArrowLeft', run: goToText(false), shift: goToText(true) },
      { key: 'End', mac: 'Cmd-ArrowRight', run: goToLineEnd(false), shift: goToLineEnd(true) },
    ]),
  ),
];
