/*
 * Connects the voice features to the rest of the app at start-up. It starts the voice store, the
 * meetings and the auto-record tick, then hands callbacks to the note editor, the app links and
 * the file menu, which run them when a note, link or file calls for it.
 */
import { untracked } from '@preact/signals';
import { registerFileMenuItems } from '../components/fileMenus/addedItems';
import { addNoteExtension } from '../editor/noteEditor/noteExtensions';
import { registerAppLink } from '../state/appLinks';
import { actionItemsExtension } from './actionItems/actionItemsExtension';
import { isRecordingPath, transcribeVaultFile } from './commands/transcribe';
import { dictationExtension } from './dictation/dictationExtension';
import { startVoiceStore } from './engine/voiceSettings';
import { startAutoRecordTick } from './meetingIndex/autoRecord';
import { isMeetingPath, startMeetings } from './meetingIndex/meetings';
import { openVoiceLink } from './meetingIndex/seekLinks';

/** Called once by the start-up list. The engine itself is started by the host, or at the end of the setup. */
export function startVoiceArea(): void {
  startVoiceStore();
  startMeetings();
  addNoteExtension(dictationExtension);
  // `untracked` keeps signals read by `isMeetingPath` from becoming dependencies of whatever
  // computation asks for the extensions.
  addNoteExtension((path) => (untracked(() => isMeetingPath(path)) ? actionItemsExtension() : []));
  startAutoRecordTick();
  registerAppLink('orvu://voice/', openVoiceLink);
  // An empty list adds nothing to the menu of a file that isn't a recording.
  registerFileMenuItems('file', (path) =>
    isRecordingPath(path) ? [{ label: 'Transcribe', icon: 'file-audio', run: () => transcribeVaultFile(path) }] : [],
  );
}
