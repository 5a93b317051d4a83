import {
  acceptCompletion,
  completionStatus,
  currentCompletions,
  selectedCompletionIndex,
  setSelectedCompletion,
} from '@codemirror/autocomplete';
import { type Extension, Prec } from '@codemirror/state';
import { EditorView, keymap } from '@codemirror/view';
import { isSuggestion } from './rankCompletions';

/** Nothing is chosen yet where the text can be meant as it stands: Enter ends the line then, and changes no word. */
const chooseNothing = EditorView.updateListener.of(({ view, state, startState }) => {
  const options = currentCompletions(state);
  const [first] = options;
  if (!first || options === currentCompletions(startState)) return;
  if (selectedCompletionIndex(state) === 0 && isSuggestion(first))
    view.dispatch({ effects: setSelectedCompletion(-1) });
});

/** Tab takes what is chosen, or else the first of the list. */
function takeFirst(view: EditorView): boolean {
  if (completionStatus(view.state) !== 'active') return false;
  if (selectedCompletionIndex(view.state) === null) view.dispatch({ effects: setSelectedCompletion(0) });
  return acceptCompletion(view);
}

/** Suggestions for a word that may be whole are taken by a tap, an arrow key or Tab, and never by Enter. */
export const enterIsForText: Extension = [chooseNothing, Prec.high(keymap.of([{ key: 'Tab', run: takeFirst }]))];
