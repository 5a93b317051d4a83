import { EditorView } from '@codemirror/view';
import { noteMeta } from '../bridge/indexLookups';
import { currentNoteEditor } from '../editor/currentEditor';
import { noteScrollMemory, saveScrollPosition } from '../editor/noteEditor/scrollMemory';
import { byteOffsetToIndex } from '../shared/text/byteOffsets';

/** How the open note can be found again, as a text for `mount`; "null" without a note. */
export function viewState(): string {
  const note = currentNoteEditor.peek();
  if (!note) return 'null';
  const { view } = note.handle;
  saveScrollPosition(note.path, note.scroller, view);
  const { anchor, head } = view.state.selection.main;
  return JSON.stringify({ ...noteScrollMemory.get(note.path), anchor, head });
}

/** Puts the caret on a heading of the open note and scrolls it to the top. False when there is none. */
export function revealHeading(slug: string): boolean {
  const note = currentNoteEditor.peek();
  const heading = note && noteMeta(note.path)?.headings.find((entry) => entry.slug === slug);
  if (!heading) return false;
  const { view } = note.handle;
  const start = byteOffsetToIndex(view.state.doc.toString(), heading.b_start);
  view.dispatch({ selection: { anchor: start }, effects: EditorView.scrollIntoView(start, { y: 'start' }) });
  return true;
}
