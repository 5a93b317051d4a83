import type { EditorState } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';

export type FoldKind = 'heading' | 'callout';

/** Folds or unfolds the line that starts here. */
export function toggleFoldAt(_view: EditorView, _lineStart: number): void {}

/** Folds every heading, or every callout that can be folded, except the lines that `exclude` names by their start. */
export function foldAll(_view: EditorView, _kind: FoldKind, _exclude?: (lineStart: number) => boolean): void {}

/** Unfolds the caret's line, or folds what the caret is in. */
export function foldAtCursor(_view: EditorView): boolean {
  return false;
}

export function unfoldAll(_view: EditorView): void {}

/** The state with the whole text parsed, as far as that takes no longer than a moment. */
export function parseToEnd({ state }: EditorView): EditorState {
  return state;
}

/** Takes a caret that stands in hidden text to the end of the line that stays. */
export function caretOutOfFold(_view: EditorView): void {}
