import {
  Annotation,
  type EditorState,
  type Extension,
  StateEffect,
  StateField,
  type Transaction,
} from '@codemirror/state';
import { EditorView } from '@codemirror/view';

/** Belongs to a selection that the app makes by itself, such as the one that a note was left with. */
export const ownSelection = Annotation.define<true>();

const focused = StateEffect.define<null>();

const isByPerson = (tr: Transaction) =>
  tr.effects.some((effect) => effect.is(focused)) ||
  (tr.selection !== undefined && !tr.docChanged && !tr.annotation(ownSelection)) ||
  ['input', 'delete', 'move', 'undo', 'redo'].some((event) => tr.isUserEvent(event));

const caretIsPlaced = StateField.define<boolean>({
  create: () => false,
  update: (isPlaced, tr) => isPlaced || isByPerson(tr),
});

/**
 * Whether the source is shown where the selection is. A note that was opened to be read has a selection, too: it looks
 * finished until somebody comes to write.
 */
export function showsSource(state: EditorState): boolean {
  return state.facet(EditorView.editable) && (state.field(caretIsPlaced, false) ?? true);
}

/** Takes notice of whoever comes to write. */
export const noticeWriter: Extension = [
  caretIsPlaced,
  EditorView.focusChangeEffect.of((_, isFocused) => (isFocused ? focused.of(null) : null)),
];
