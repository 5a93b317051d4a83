import { errorText } from '../../bridge/hostErrors';
import { vaultStore } from '../../bridge/vaultStore';
import { type ConfirmRequest, confirm } from '../../shared/dialog/dialogState';
import { removeFrontmatterKey } from '../../shared/text/frontmatterText';
import { toastError } from '../../shared/toast/toast';
import { moveToTrash } from '../../state/files/moveFiles';
import { preparePathMove } from '../../state/files/pathMoves';
import { bumpMeetingsRevision, meetingsByPath } from '../meetingIndex/meetings';
import { editMeetingText } from '../note/editMeetingText';
import { isRecordingPath } from './transcribe';

/** Sound that another recorder may have made, and that the page has no player for. */
const otherSoundPattern = /\.(opus|caf|aiff?|amr|wma|weba|mka|m4b|3gp)$/i;

const isSoundPath = (path: string) => isRecordingPath(path) || otherSoundPattern.test(path);
const isTimingPath = (path: string) => /\.json$/i.test(path) && !path.startsWith('.');

/** A note can name any file as its sound or its timing, so only a file of that kind goes. */
function trashNamedFile(path: string | null | undefined, isOfKind: (path: string) => boolean): void {
  if (!path || !vaultStore().exists(path)) return;
  if (isOfKind(path)) moveToTrash(path);
  else toastError(`${path} stays in the vault: it is no part of a recording`);
}

/** Asks, saves what was typed into the note, then deletes. What was done before a failure stays done. */
async function deleteConfirmed(path: string, question: ConfirmRequest, remove: () => void): Promise<void> {
  if (!(await confirm({ ...question, destructive: true }))) return;
  try {
    preparePathMove(path);
    remove();
    bumpMeetingsRevision();
  } catch (error) {
    toastError(errorText(error));
  }
}

export async function deleteRecording(path: string): Promise<void> {
  const audio = meetingsByPath.peek().get(path)?.audio;
  if (!audio) return;
  const question = {
    title: 'Delete recording, keep notes',
    body: 'The audio file is moved to the trash. The notes, summary and transcript stay.',
    confirmLabel: 'Delete recording',
  };
  await deleteConfirmed(path, question, () => {
    trashNamedFile(audio, isSoundPath);
    editMeetingText(null, path, (text) => removeFrontmatterKey(text, 'audio'));
  });
}

export async function deleteMeeting(path: string): Promise<void> {
  const question = {
    title: 'Delete meeting',
    body: 'The note, its recording and its timing file are moved to the trash.',
    confirmLabel: 'Delete meeting',
  };
  await deleteConfirmed(path, question, () => {
    const record = meetingsByPath.peek().get(path);
    trashNamedFile(record?.audio, isSoundPath);
    trashNamedFile(record?.timing, isTimingPath);
    moveToTrash(path);
  });
}
