import { errorText } from '../../bridge/hostErrors';
import { noteNameOf } from '../../bridge/noteNames';
import { vaultStore } from '../../bridge/vaultStore';
import { type ConfirmRequest, confirm } from '../../shared/dialog/dialogState';
import { baseName } from '../../shared/pathParts';
import { removeFrontmatterKey, setFrontmatterLine } from '../../shared/text/frontmatterText';
import { yamlScalar } from '../../shared/text/yamlScalar';
import { toast, toastIfFails } from '../../shared/toast/toast';
import { moveToTrash } from '../../state/files/moveFiles';
import { preparePathMove } from '../../state/files/pathMoves';
import { bumpMeetingsRevision, meetings, meetingsByPath } from '../meetingIndex/meetings';
import { editMeetingText } from '../note/editMeetingText';
import { isRecordingPath } from './transcribe';

/** What a deletion did: how to take it back, and what it had to leave. */
interface Deletion {
  /** The steps that are still to be taken back. */
  putBack: (() => void)[];
  left?: string;
}

/** Sound that another recorder may have made, and that the page has no player for. */
const otherSoundPattern = /\.(opus|caf|aiff?|amr|wma|weba|mka|m4b|3gp)$/i;

const isSoundPath = (path: string) => isRecordingPath(path) || otherSoundPattern.test(path);
const isTimingPath = (path: string) => /\.json$/i.test(path) && !path.startsWith('.');

/** A note can name any file as its sound or its timing, so only a file of that kind goes. */
function trashNamedFile(path: string | null | undefined, isOfKind: (path: string) => boolean, done: Deletion): void {
  if (!path || !vaultStore().exists(path)) return;
  if (isOfKind(path)) done.putBack.push(moveToTrash(path).putBack);
  else done.left = `${path} stays in the vault: it is no part of a recording`;
}

/** Asks, saves what was typed into the note, then deletes, and offers the way back. What was done before a failure stays done. */
async function deleteConfirmed(
  path: string,
  question: ConfirmRequest,
  toldAs: string,
  remove: (done: Deletion) => void,
): Promise<void> {
  if (!(await confirm({ ...question, destructive: true }))) return;
  const done: Deletion = { putBack: [] };
  const undo = () => {
    done.putBack = done.putBack.filter((putBack) => !toastIfFails(putBack));
    bumpMeetingsRevision();
    return done.putBack.length === 0;
  };
  try {
    preparePathMove(path);
    remove(done);
    bumpMeetingsRevision();
    toast(done.left ?? toldAs, { label: 'Undo', run: undo }, done.left ? 'error' : 'success');
  } catch (error) {
    // No list shows the trash, where a part of it may be by now.
    const undoPart = done.putBack.length > 0 ? { label: 'Undo', run: undo } : undefined;
    toast(errorText(error), undoPart, 'error');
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
  await deleteConfirmed(path, question, `Moved ${baseName(audio)} to the trash`, (done) => {
    trashNamedFile(audio, isSoundPath, done);
    let [before, after] = ['', ''];
    editMeetingText(path, (text) => {
      [before, after] = [text, removeFrontmatterKey(text, 'audio')];
      return after;
    });
    const nameAgain = (text: string) =>
      text === after ? before : setFrontmatterLine(text, 'audio', yamlScalar(audio), false);
    done.putBack.push(() => editMeetingText(path, nameAgain));
  });
}

export async function deleteMeeting(path: string): Promise<void> {
  const { audio, timing } = meetingsByPath.peek().get(path) ?? {};
  // A copy of a meeting names the same files, which the other still needs.
  const others = meetings.peek().filter((other) => other.path !== path);
  const isShared = others.some((other) => (audio && other.audio === audio) || (timing && other.timing === timing));
  const question = {
    title: 'Delete meeting',
    body: isShared
      ? `“${noteNameOf(path)}” is moved to the trash. Its recording stays: another meeting has the same.`
      : 'The note, its recording and its timing file are moved to the trash.',
    confirmLabel: 'Delete meeting',
  };
  await deleteConfirmed(path, question, `Moved ${baseName(path)} to the trash`, (done) => {
    if (!isShared) {
      trashNamedFile(audio, isSoundPath, done);
      trashNamedFile(timing, isTimingPath, done);
    }
    done.putBack.push(moveToTrash(path).putBack);
  });
}
