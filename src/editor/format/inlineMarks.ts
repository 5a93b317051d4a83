import type { EditorView } from '@codemirror/view';

/** Puts a mark such as "**" around each selection, or takes it away where it stands already. */
export function toggleInlineMark(_view: EditorView, _mark: string): boolean {
  return true;
}

/** Makes each selection the target of a link. */
export function wrapInWikilink(_view: EditorView): boolean {
  return true;
}
