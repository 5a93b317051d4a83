import { ignoreSecondTap } from '../../shared/secondTap';
import { voiceControl } from '../engine/voiceRequest';
import { type ActiveRecorder, activeRecorders } from '../engine/voiceState';

const isRunning = (kind: ActiveRecorder['kind']) => activeRecorders.value.some((recorder) => recorder.kind === kind);

/** Whether a meeting is being recorded, also while that is paused. */
export function isMeetingRecording(): boolean {
  return isRunning('meeting');
}

export function startMeeting(): void {
  voiceControl({ t: 'meeting-start', source: 'in-person', title: null, event: null, auto: false });
}

export function stopMeeting(): void {
  voiceControl({ t: 'meeting-stop' });
}

export const isVoiceNoteRecording = (): boolean => isRunning('voicenote');

export function toggleVoiceNote(): void {
  voiceControl({ t: isVoiceNoteRecording() ? 'voicenote-stop' : 'voicenote-start' });
}

export function stopRecorder({ kind }: ActiveRecorder): void {
  // Where two are running, the other one's button comes up under the finger.
  ignoreSecondTap();
  voiceControl({ t: kind === 'meeting' ? 'meeting-stop' : 'voicenote-stop' });
}
