import { ensureSyntaxTree, syntaxTree } from '@codemirror/language';
import type { EditorState, Transaction } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';

// CodeMirror parses a changed text for 20 ms by the clock, and leaves the rest for a later pause. A phone that is busy
// with something else may get none of them. The note would flash its source then, and the next key would meet half a
// syntax tree: Enter would not go on with a list.

/** Letters that fill a screen, as CodeMirror reckons before it has measured one. */
const screenful = 3000;

/** Only a text that is too much for the phone holds a key up for this long. */
const parseBudgetMs = 200;

/** The transaction that brings the tree as far as a position; none where it is there, or can't get there in time. */
function catchUp(state: EditorState, upTo: number): Transaction | null {
  const isBehind = syntaxTree(state).length < Math.min(upTo, state.doc.length);
  return isBehind && ensureSyntaxTree(state, upTo, parseBudgetMs) ? state.update({ filter: false }) : null;
}

/** A new state, with a syntax tree for its first screen. */
export function withFirstScreenParsed(state: EditorState): EditorState {
  return catchUp(state, screenful)?.state ?? state;
}

/** Applies transactions so that what was on the screen and parsed before them is parsed after them, too. */
export function dispatchParsed(transactions: readonly Transaction[], view: EditorView): void {
  const last = transactions.at(-1);
  const parsed = Math.min(syntaxTree(view.state).length, view.viewport.to);
  const moved = transactions.reduce((position, { changes }) => changes.mapPos(position, 1), parsed);
  // Most of a long text that is pasted lies off the screen.
  const rest = last && catchUp(last.state, Math.min(moved, parsed + screenful));
  view.update(rest ? [...transactions, rest] : transactions);
}
