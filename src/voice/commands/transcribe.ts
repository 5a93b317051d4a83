import { isAudioPath, isVideoPath } from '../../bridge/fileKind';
import { noteNameOf } from '../../bridge/noteNames';
import { vaultPath } from '../../bridge/vaultTree';
import { confirm } from '../../shared/dialog/dialogState';
import { isTypingTarget } from '../../shared/keyboard';
import { baseName } from '../../shared/pathParts';
import { toast, toastError } from '../../shared/toast/toast';
import { chooseFile } from '../../state/fileChooser';
import { activeLeaf } from '../../state/leaves';
import { voiceErrorText } from '../engine/voiceErrors';
import { voiceRequest } from '../engine/voiceRequest';
import { bumpMeetingsRevision, meetingsByPath } from '../meetingIndex/meetings';
import { openMeetingNote } from '../meetingIndex/voiceViews';

const transcribeTimeoutMs = 21_600_000;
const summaryTimeoutMs = 600_000;

function toastFailure(error: unknown): void {
  toastError(voiceErrorText(error));
}

/** Whether a file has sound, by its name. */
export function isRecordingPath(path: string): boolean {
  return isAudioPath(path) || isVideoPath(path);
}

/** It can take hours: nobody is torn from what they are doing by then. */
function openUnlessBusy(path: string, startedAt: string | undefined): void {
  if (activeLeaf.peek()?.id === startedAt && !isTypingTarget(document.activeElement)) openMeetingNote(path);
  else toast(`Transcribed ${noteNameOf(path)}`, { label: 'Open', run: () => openMeetingNote(path) });
}

/** Has the engine make a meeting of a sound or a film, and opens it. Like all here, it toasts its failures. */
export async function transcribeVaultFile(path: string): Promise<void> {
  const root = vaultPath();
  if (root === null) return;
  const startedAt = activeLeaf.peek()?.id;
  toast(`Transcribing ${baseName(path)}…`);
  try {
    const message = { t: 'transcribe-file', abs_path: `${root}/${path}`, engine: null };
    const note = await voiceRequest<{ readonly path: string }>(message, transcribeTimeoutMs);
    bumpMeetingsRevision();
    openUnlessBusy(note.path, startedAt);
  } catch (error) {
    toastFailure(error);
  }
}

export async function pickAndTranscribe(): Promise<void> {
  const path = await chooseFile('path');
  if (path === null) return;
  if (isRecordingPath(path)) await transcribeVaultFile(path);
  else toastError('Choose an audio or video file.');
}

/** The new note and timing file arrive as changes of the vault. */
export async function retranscribe(path: string, engine: 'local' | 'cloud'): Promise<void> {
  await voiceRequest({ t: 'retranscribe', path, engine }, transcribeTimeoutMs).catch(toastFailure);
}

export async function regenerateSummary(path: string): Promise<void> {
  const confirmed = await confirm({
    title: 'Regenerate summary',
    body: 'This rewrites Summary, Action items and Decisions. My notes and the transcript stay as they are.',
    confirmLabel: 'Regenerate',
  });
  if (!confirmed) return;
  const template = meetingsByPath.peek().get(path)?.template ?? null;
  await voiceRequest({ t: 'summarize', path, template }, summaryTimeoutMs).catch(toastFailure);
}
