import { noteMeta } from '../bridge/indexLookups';
import { calendarPlace } from '../calendar/calendarState';
import { currentEditorView, currentNoteEditor } from '../editor/currentEditor';
import { revealOffset } from '../editor/noteEditor/revealOffset';
import { noteScrollMemory, partInSight, saveScrollPosition } from '../editor/noteEditor/scrollMemory';
import { mailPlace } from '../mail/list/mailPlace';
import { activeLeaf, type Leaf, type LeafKind } from '../state/leaves';
import { voicePlace } from '../voice/pages/voicePlace';
import { scrollPlace } from './scrollPlace';

/** Of an open code file: by line, since a new editor guesses the heights of those above. */
function codePlace(): object | null {
  const view = currentEditorView();
  if (!view) return null;
  const { anchor, head } = view.state.selection.main;
  return { ...partInSight(view.scrollDOM, view), anchor, head };
}

/** What some screens remember beside how far they are scrolled. */
const places: Partial<Record<LeafKind, (leaf: Leaf) => object>> = {
  calendar: calendarPlace,
  mail: mailPlace,
  voice: voicePlace,
};

/** How the open thing can be found again, as a text for `mount`; "null" for what shows its beginning. */
export function viewState(): string {
  const leaf = activeLeaf.peek();
  const place = leaf && places[leaf.kind]?.(leaf);
  const note = currentNoteEditor.peek();
  if (place || !note) {
    const found = { ...place, ...(codePlace() ?? scrollPlace()) };
    // Inside the screen, people move on to other views than the one that the host has named.
    return JSON.stringify(Object.keys(found).length > 0 ? { mounted: leaf?.history[0], ...found } : null);
  }
  const { view } = note.handle;
  saveScrollPosition(note.path, note.scroller, view);
  const memory = noteScrollMemory.get(note.path);
  const { anchor, head } = view.state.selection.main;
  // Above and below its text stand other things, such as the files of a folder.
  return JSON.stringify({ ...memory, anchor, head, ...(memory?.topPos ? {} : scrollPlace()) });
}

/** Puts the caret on a heading of the open note and scrolls it to the top. False when there is none. */
export function revealHeading(slug: string): boolean {
  const note = currentNoteEditor.peek();
  const heading = note && noteMeta(note.path)?.headings.find((entry) => entry.slug === slug);
  if (!heading) return false;
  revealOffset(note.handle.view, heading.b_start, 'start');
  return true;
}
