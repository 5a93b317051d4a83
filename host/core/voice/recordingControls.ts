/*
 * Carries out control messages on two recorders and on the notes that belong to them. A start
 * makes the note first and hands its path to the recorder; a stop ends the recorder and then
 * writes the result into the note. A listener on the vault keeps the recorder's path in step with
 * its note, and events and errors leave through one push.
 */
import type { VoiceEvent, VoiceMessage } from '../../../src/bridge/records/voice';
import { errorText } from '../../../src/shared/errorText';
import { insertMoment } from '../../../src/shared/text/insertMoment';
import { failure } from '../failures';
import type { HostContext } from '../hostContext';
import { setProperties } from '../properties/setProperties';
import { Recorder } from './Recorder';
import { createRecordingNote } from './recordingNotes';
import { editFile } from './renameSpeaker';

/** The two recorders, and what control messages do to them and their notes. */
export function recordingControls({ vault, index, push }: HostContext) {
  const tell = (event: VoiceEvent) => push('voiceEvent', event);
  const meeting = new Recorder('meeting', tell);
  const voicenote = new Recorder('voicenote', tell);
  const typeOf = (recorder: Recorder) => (recorder === meeting ? 'meeting' : 'voice-note');

  function start(recorder: Recorder, message: VoiceMessage): void {
    // The path stays set through a pause, so a second start is ignored until the recording is
    // stopped.
    if (recorder.path !== null) return;
    recorder.start(createRecordingNote(vault, typeOf(recorder), message));
  }

  /** There is nobody to transcribe it, so it has failed. */
  function stop(recorder: Recorder): void {
    // Taken before `recorder.stop()`, which clears the path and puts the time back to 0.
    const { path, elapsedMs } = recorder.recording;
    if (path === null) return;
    recorder.stop();
    // A note deleted in the meantime isn't written again. The duration is in whole seconds: 29 600
    // ms become 30.
    if (vault.entry(path))
      setProperties(vault, path, { duration: Math.round(elapsedMs / 1000), voice_status: 'failed' });
  }

  function addMoment({ title }: VoiceMessage): void {
    const { path, elapsedMs } = meeting.recording;
    if (path === null) return;
    const moment = { t: elapsedMs / 1000, d: 0, title: typeof title === 'string' ? title : '' };
    // `editFile` answers false when the text stays the same; the error then reaches the page as an
    // event through `control`.
    if (!editFile(vault, path, (text) => insertMoment(text, moment))) throw failure(`${path} can't take a moment`);
  }

  /** A note that is renamed or moved while it is recorded goes on being recorded. */
  vault.onChanges((changes) => {
    const says = (path: string, key: string, text: string) => {
      const value = index.meta(path)?.frontmatter[key];
      return value?.t === 'text' && value.v === text;
    };
    for (const recorder of [meeting, voicenote]) {
      const isRecorded = (path: string) =>
        says(path, 'voice_status', 'recording') && says(path, 'type', typeOf(recorder));
      // A move arrives as a delete of the old path and a create of the new one among the same
      // changes. An idle recorder has the path null, which matches no delete.
      if (!changes.some(({ kind, path }) => kind === 'delete' && path === recorder.path)) continue;
      // The new place is known by the note's properties, not by its name. After a plain deletion
      // nothing is found, the old path stays, and `stop` writes nothing.
      const moved = changes.find(({ kind, path }) => kind === 'create' && isRecorded(path));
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
      tell({ t: 'error', code: 'write_failed', detail: errorText(error) });
    }
  }

  return { meeting, voicenote, control };
}
