import { vaultStore } from '../../bridge/vaultStore';
import { currentNoteEditor } from '../../editor/currentEditor';
import { findSection } from './sections';

/** A meeting's note as it is copied, with what was typed last. Fails when it can't be read. */
export function noteTextForCopy(path: string, withTranscript: boolean): string {
  const editor = currentNoteEditor.peek();
  const text = editor?.path === path ? editor.handle.view.state.doc.toString() : vaultStore().readText(path);
  const transcript = withTranscript ? undefined : findSection(text, 'Transcript');
  return transcript ? text.slice(0, transcript.start) + text.slice(transcript.end) : text;
}
