import { saveNow } from '../../editor/autosave/autosave';
import { currentEditorView } from '../../editor/currentEditor';
import { prompt } from '../../shared/dialog/dialogState';
import type { MenuEntry } from '../../shared/menu/menuState';
import { toastError } from '../../shared/toast/toast';
import { voiceFailureOf } from '../engine/voiceErrors';
import { voiceRequest } from '../engine/voiceRequest';
import { voicePerson } from '../engine/voiceState';
import { bumpMeetingsRevision } from '../meetingIndex/meetings';

const timeoutMs = 60_000;

const titleOf = (everywhere: boolean) => (everywhere ? 'Rename everywhere' : 'Rename in this meeting');

/** Asks for a speaker's name, and has the engine write it into the timing file and the note. */
async function renameSpeaker(path: string, from: string, everywhere: boolean): Promise<void> {
  const to = await prompt({ title: titleOf(everywhere), label: 'Name', value: from, confirmLabel: 'Rename' });
  if (!to || to === from) return;
  try {
    // The engine rewrites the file: with what was typed last in it, there is nothing to merge afterwards.
    const view = currentEditorView();
    if (view) saveNow(view);
    await voiceRequest({ t: 'speakers-rename', path, from, to, everywhere }, timeoutMs);
    bumpMeetingsRevision();
  } catch (failure) {
    const { detail, code } = voiceFailureOf(failure);
    toastError(detail || code || "Couldn't rename the speaker.");
  }
}

/** What a press on a speaker's name offers. */
export function speakerMenu(path: string, name: string): readonly MenuEntry[] {
  const item = (everywhere: boolean) => ({
    label: titleOf(everywhere),
    run: () => void renameSpeaker(path, name, everywhere),
  });
  return [
    { ...item(false), icon: 'pencil' },
    { ...item(true), icon: 'users', disabled: voicePerson.peek()?.recogniseVoices !== true },
  ];
}
