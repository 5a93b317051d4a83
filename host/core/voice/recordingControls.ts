import type { VoiceEvent, VoiceMessage } from '../../../src/bridge/records/voice';
import { failureText } from '../failures';
import type { HostContext } from '../hostContext';
import { setProperties } from '../properties/setProperties';
import { Recorder } from './Recorder';
import { createRecordingNote, withMoment } from './recordingNotes';
import { editFile } from './renameSpeaker';

/** The two recorders, and what control messages do to them and their notes. */
export function recordingControls({ vault, index, push }: HostContext) {
  const tell = (event: VoiceEvent) => push('voiceEvent', event);
  const meeting = new Recorder('meeting', tell);
  const voicenote = new Recorder('voicenote', tell);

  function start(recorder: Recorder, message: VoiceMessage): void {
    if (recorder.path !== null) return;
    recorder.start(createRecordingNote(vault, recorder === meeting ? 'meeting' : 'voice-note', message));
  }

  /** There is nobody to transcribe it, so it has failed. */
  function stop(recorder: Recorder): void {
    const { path, elapsedMs } = recorder.recording;
    if (path === null) return;
    recorder.stop();
    if (vault.entry(path))
      setProperties(vault, path, { duration: Math.round(elapsedMs / 1000), voice_status: 'failed' });
  }

  function addMoment({ title }: VoiceMessage): void {
    const { path, elapsedMs } = meeting.recording;
    if (path === null) return;
    editFile(vault, path, (text) =>
      withMoment(text, Math.round(elapsedMs / 1000), typeof title === 'string' ? title : ''),
    );
  }

  /** A note that is renamed or moved while it is recorded goes on being recorded. */
  vault.onChanges((changes) => {
    const isRecorded = (path: string) => {
      const status = index.meta(path)?.frontmatter.voice_status;
      return status?.t === 'text' && status.v === 'recording';
    };
    for (const recorder of [meeting, voicenote]) {
      if (recorder.path === null || vault.entry(recorder.path)) continue;
      const moved = changes.find(({ kind, path }) => kind !== 'delete' && isRecorded(path));
      if (moved) recorder.moveTo(moved.path);
    }
  });

  const controls = new Map<string, (message: VoiceMessage) => void>([
    ['meeting-start', (message) => start(meeting, message)],
    ['meeting-pause', () => meeting.pause()],
    ['meeting-resume', () => meeting.resume()],
    ['meeting-stop', () => stop(meeting)],
    ['meeting-moment', addMoment],
    ['voicenote-start', (message) => start(voicenote, message)],
    ['voicenote-stop', () => stop(voicenote)],
  ]);

  /** Other messages need a microphone or a download, and do nothing. */
  function control(message: VoiceMessage): void {
    try {
      controls.get(message.t)?.(message);
    } catch (error) {
      tell({ t: 'error', code: 'write_failed', detail: failureText(error) });
    }
  }

  return { meeting, voicenote, control };
}
