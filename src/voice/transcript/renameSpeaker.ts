import { saveNow } from '../../editor/autosave/autosave';
import { currentEditorView } from '../../editor/currentEditor';
import { confirm, prompt } from '../../shared/dialog/dialogState';
import type { MenuEntry } from '../../shared/menu/menuState';
import { toastError } from '../../shared/toast/toast';
import { voiceFailureOf } from '../engine/voiceErrors';
import { voiceRequest } from '../engine/voiceRequest';
import { voicePerson } from '../engine/voiceState';
import { bumpMeetingsRevision } from '../meetingIndex/meetings';
import type { SpeakerTurn } from './speakerTurns';

const timeoutMs = 60_000;

const titleOf = (everywhere: boolean) => (everywhere ? 'Rename everywhere' : 'Rename in this meeting');

/** Two speakers with one name stay one: renaming it back would rename them both. */
function confirmJoining(from: string, to: string): Promise<boolean> {
  return confirm({
    title: `Join ${from} with ${to}`,
    body: `${to} speaks in this meeting already. Afterwards nobody can tell which of the two said what.`,
    confirmLabel: 'Join',
  });
}

/** Asks for a speaker's name, and has the engine write it into the timing file and the note. */
async function renameSpeaker(
  path: string,
  from: string,
  turns: readonly SpeakerTurn[],
  everywhere: boolean,
): Promise<void> {
  const to = await prompt({ title: titleOf(everywhere), label: 'Name', value: from, confirmLabel: 'Rename' });
  if (!to || to === from) return;
  if (turns.some(({ speaker }) => speaker === to) && !(await confirmJoining(from, to))) return;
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
export function speakerMenu(path: string, name: string, turns: readonly SpeakerTurn[]): readonly MenuEntry[] {
  const item = (everywhere: boolean) => ({
    label: titleOf(everywhere),
    run: () => void renameSpeaker(path, name, turns, everywhere),
  });
  return [
    { ...item(false), icon: 'pencil' },
    { ...item(true), icon: 'users', disabled: voicePerson.peek()?.recogniseVoices !== true },
  ];
}
