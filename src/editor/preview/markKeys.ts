import { syntaxTree } from '@codemirror/language';
import { EditorSelection, type EditorState, type Extension, Prec, type SelectionRange } from '@codemirror/state';
import { type Command, Direction, type EditorView, type KeyBinding, keymap } from '@codemirror/view';
import { blanksAfter, type TextRange } from '../text/lineRanges';
import { writtenLine } from '../text/writtenLine';
import { selectEdge } from './caretInText';
import { beyondMarks, outsideMarks, textEnd } from './hiddenMarks';

/** The place of a single caret in a text that can be written on. */
function caretOf({ readOnly, selection }: EditorState): number | null {
  return readOnly || selection.ranges.length > 1 || !selection.main.empty ? null : selection.main.head;
}

function moveTo(view: EditorView, anchor: number): void {
  if (anchor !== view.state.selection.main.head) view.dispatch({ selection: { anchor } });
}

const pairs = /(?:\*{1,3}|==|~~|`|\[\[)$/;

/** Takes away marks that were made to write between, and hold nothing yet. */
function deleteEmptyPair(view: EditorView, caret: number): boolean {
  const { state } = view;
  const [opening] = pairs.exec(state.sliceDoc(caret - 3, caret)) ?? [];
  const closing = opening === '[[' ? ']]' : opening;
  if (!opening || closing !== state.sliceDoc(caret, caret + opening.length)) return false;
  const changes = { from: caret - opening.length, to: caret + opening.length };
  view.dispatch({ changes, userEvent: 'delete.backward' });
  return true;
}

/** Deletes what is seen beside the caret: takes it over the marks, and leaves the rest to the key's own command. */
const overMarks =
  (side: -1 | 1): Command =>
  (view) => {
    const caret = caretOf(view.state);
    if (caret === null) return false;
    if (deleteEmptyPair(view, caret)) return true;
    moveTo(view, beyondMarks(view.state, caret, side));
    return false;
  };

/** Leaves links and bold words whole when a line is broken beside them, and the line its name. */
function outOfMarks(view: EditorView): boolean {
  const { state } = view;
  const caret = caretOf(state);
  if (caret === null) return false;
  const line = state.doc.lineAt(caret);
  const place = outsideMarks(state, caret);
  moveTo(view, place > line.from && place === textEnd(state, line) ? writtenLine(state.doc, line).to : place);
  return false;
}

/** The edges of the card that an address or the like stands on, around a caret. Its last bracket isn't seen there. */
function cardAround(view: EditorView, caret: number): TextRange | null {
  const { node } = view.domAtPos(caret);
  const element = node instanceof Element ? node : node.parentElement;
  const card = element?.closest('.orvu-aside-text.is-open');
  if (!card) return null;
  const to = view.posAtDOM(card, card.childNodes.length);
  const last = syntaxTree(view.state).resolveInner(to, -1);
  return { from: view.posAtDOM(card), to: /Mark$/.test(last.name) ? last.from : to };
}

function edgeOf(view: EditorView, forward: boolean): SelectionRange {
  const { main } = view.state.selection;
  const card = cardAround(view, main.head);
  if (card) return EditorSelection.cursor(forward ? card.to : card.from);
  const row = view.moveToLineBoundary(main, forward);
  const edge = row.head === main.head ? view.moveToLineBoundary(main, forward, false) : row;
  const line = view.state.doc.lineAt(edge.head);
  const text = blanksAfter(line, line.from);
  return !forward && edge.head === line.from && main.head !== text ? EditorSelection.cursor(text) : edge;
}

function moveToEdge(view: EditorView, forward: boolean): boolean {
  if (caretOf(view.state) === null) return false;
  view.dispatch({ selection: edgeOf(view, forward), scrollIntoView: true, userEvent: selectEdge });
  return true;
}

const runsToRight = (view: EditorView) => view.textDirectionAt(view.state.selection.main.head) === Direction.LTR;

const keys: readonly KeyBinding[] = [
  { key: 'Enter', run: outOfMarks },
  { key: 'Backspace', run: overMarks(-1), shift: overMarks(-1) },
  { key: 'Mod-Backspace', mac: 'Alt-Backspace', run: overMarks(-1) },
  { key: 'Delete', run: overMarks(1) },
  { key: 'Mod-Delete', mac: 'Alt-Delete', run: overMarks(1) },
  { key: 'Home', run: (view) => moveToEdge(view, false) },
  { key: 'End', run: (view) => moveToEdge(view, true) },
  { mac: 'Cmd-ArrowLeft', run: (view) => moveToEdge(view, !runsToRight(view)) },
  { mac: 'Cmd-ArrowRight', run: (view) => moveToEdge(view, runsToRight(view)) },
];

/**
 * Marks within a line take no room, and none of a writer's presses: keys do what they would do to the text that is seen.
 * Comes before all other keys.
 */
export const markKeys: Extension = Prec.highest(keymap.of(keys));
