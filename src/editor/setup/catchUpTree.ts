import { ensureSyntaxTree, syntaxTree, syntaxTreeAvailable } from '@codemirror/language';
import type { EditorState, Transaction } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';

// CodeMirror parses a changed text for 20 ms by the clock, and leaves the rest for a later pause. A phone that is busy
// with something else may get none of them. The note would flash its source then, and the next key would meet half a
// syntax tree: Enter would not go on with a list.

/** Letters that fill a screen, as CodeMirror reckons before it has measured one. */
const screenful = 3000;

/** Only a text that is too much for the phone holds a key up for this long. */
const parseBudgetMs = 200;

const endsBefore = (state: EditorState, position: number) =>
  syntaxTree(state).length < Math.min(position, state.doc.length);

/** The transaction that brings the tree as far as a position; none where it can't get there in time. */
function catchUp(state: EditorState, upTo: number): Transaction[] {
  return ensureSyntaxTree(state, upTo, parseBudgetMs) ? [state.update({ filter: false })] : [];
}

/** A new state, with a syntax tree for its first screen. */
export function withFirstScreenParsed(state: EditorState): EditorState {
  return endsBefore(state, screenful) ? (catchUp(state, screenful)[0]?.state ?? state) : state;
}

/** Applies transactions so that what was parsed up to the end of the screen before them is parsed after them, too. */
export function dispatchParsed(transactions: readonly Transaction[], view: EditorView): void {
  const before = view.state;
  const after = transactions.at(-1)?.state ?? before;
  const parsed = Math.min(syntaxTree(before).length, view.viewport.to);
  const moved = transactions.reduce((position, { changes }) => changes.mapPos(position, 1), parsed);
  // Most of a long text that is pasted lies off the screen.
  const upTo = Math.min(moved, parsed + screenful);
  // A tree of full length may lack its code blocks. One that waits for a grammar lacked them before, too.
  const lacksCode = !syntaxTreeAvailable(after, upTo) && syntaxTreeAvailable(before, parsed);
  view.update(endsBefore(after, upTo) || lacksCode ? [...transactions, ...catchUp(after, upTo)] : transactions);
}
