import { EditorView } from '@codemirror/view';
import { byteOffsetToIndex } from '../../shared/text/byteOffsets';

/** Places that notes are to show when they open next: UTF-8 bytes from the start of the file, by path. */
export const pendingRevealOffsets = new Map<string, number>();

/** Puts the caret on a place that the host gave in bytes, and scrolls it to the top or the middle. */
export function revealOffset(view: EditorView, byteOffset: number, y: 'start' | 'center'): void {
  const place = byteOffsetToIndex(view.state.doc.toString(), byteOffset);
  view.dispatch({ selection: { anchor: place }, effects: EditorView.scrollIntoView(place, { y }) });
}

/** Shows what the note was opened for, if anything. */
export function revealPendingOffset(path: string, view: EditorView): void {
  const offset = pendingRevealOffsets.get(path);
  if (offset === undefined) return;
  pendingRevealOffsets.delete(path);
  revealOffset(view, offset, 'center');
  view.focus();
}
