import { noteMeta } from '../bridge/indexLookups';
import { calendarViewState } from '../calendar/calendarState';
import { currentNoteEditor } from '../editor/currentEditor';
import { revealOffset } from '../editor/noteEditor/revealOffset';
import { noteScrollMemory, saveScrollPosition } from '../editor/noteEditor/scrollMemory';
import { mailPlace } from '../mail/list/mailPlace';
import { activeLeaf } from '../state/leaves';
import { voicePlace } from '../voice/pages/voicePlace';
import { listPlace } from './listPlace';

/** How the open note, calendar, mail or list of meetings can be found again, as a text for `mount`; "null" for all else. */
export function viewState(): string {
  const leaf = activeLeaf.peek();
  if (leaf?.kind === 'mail') return JSON.stringify(mailPlace(leaf));
  if (leaf?.kind === 'voice') return JSON.stringify(voicePlace());
  const note = currentNoteEditor.peek();
  if (!note) {
    const place = { ...JSON.parse(calendarViewState()), ...listPlace() };
    return JSON.stringify(Object.keys(place).length > 0 ? place : null);
  }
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
  revealOffset(note.handle.view, heading.b_start, 'start');
  return true;
}
