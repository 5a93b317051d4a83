import { readMeta } from '../../bridge/indexLookups';
import { vaultStore } from '../../bridge/vaultStore';
import { currentNoteEditor } from '../../editor/currentEditor';
import { singleSpanChange } from '../../shared/text/textChanges';
import { bumpMeetingsRevision } from '../meetingIndex/meetings';

/**
 * Changes the text of a meeting's note: like typing when it is open, else by a write that is refused when the
 * file has changed meanwhile. Throws what the host or `transform` throws.
 */
export function editMeetingText(path: string, transform: (text: string) => string): void {
  const editor = currentNoteEditor.peek();
  if (editor?.path === path) {
    const { view } = editor.handle;
    const text = view.state.doc.toString();
    const changes = singleSpanChange(text, transform(text));
    // Unfiltered: the editor keeps typing out of the hidden properties, where moments and the title stand.
    if (changes) view.dispatch({ changes, userEvent: 'input', filter: false });
    return;
  }
  // The hash first: taken after the text, it could be that of a newer version, which would be written over.
  const hash = readMeta(path)?.hash ?? null;
  vaultStore().write(path, transform(vaultStore().readText(path)), hash);
  bumpMeetingsRevision();
}
