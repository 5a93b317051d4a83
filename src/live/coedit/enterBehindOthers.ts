import { type EditorState, type Extension, Prec } from '@codemirror/state';
import { type EditorView, keymap, type PluginValue, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { writtenLine } from '../../editor/text/invisibleCharacters';

const endOfLine = ({ doc, selection }: EditorState) => writtenLine(doc, doc.lineAt(selection.main.head)).to;

/**
 * Where Enter breaks the line: behind what others have written at the caret since it stood at the end. A tap there may move no
 * caret, as when letters arrive at the same moment.
 */
class BreakPlace implements PluginValue {
  /** -1 for a caret in front of words. */
  place = -1;

  constructor({ state }: EditorView) {
    this.put(state);
  }

  put(state: EditorState): void {
    const { head } = state.selection.main;
    this.place = endOfLine(state) === head ? head : -1;
  }

  update({ state, selectionSet, changes }: ViewUpdate): void {
    const { place } = this;
    this.put(state);
    if (!selectionSet && this.place < 0 && place >= 0) this.place = changes.mapPos(place, 1);
  }
}

const breakPlace = ViewPlugin.fromClass(BreakPlace);

/** Never takes the key. */
function goBehindOthers(view: EditorView): boolean {
  const { main, ranges } = view.state.selection;
  // They may have begun lines of their own.
  const anchor = Math.min(view.plugin(breakPlace)?.place ?? -1, endOfLine(view.state));
  if (anchor > main.head && main.empty && ranges.length === 1) view.dispatch({ selection: { anchor } });
  return false;
}

/**
 * Enter at a caret that stood at the end of a line begins the next one, also when somebody else has written on there
 * meanwhile: it doesn't tear their word. The caret itself stays: all other keys are meant for the letters beside it.
 */
export const enterBehindOthers: Extension = [
  breakPlace,
  Prec.highest(keymap.of([{ key: 'Enter', run: goBehindOthers, shift: goBehindOthers }])),
];
