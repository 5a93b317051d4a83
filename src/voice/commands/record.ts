import type { Recording } from '../../bridge/records/voice';
import { voiceControl } from '../engine/voiceRequest';
import { meetingState, voiceNoteState } from '../engine/voiceState';

const isRunning = ({ state }: Recording) => state !== 'idle' && state !== 'error';

/** Also while it is paused. */
export function isMeetingRecording(): boolean {
  return isRunning(meetingState.value);
}

export function startMeeting(): void {
  voiceControl({ t: 'meeting-start', source: 'in-person', title: null, event: null, auto: false });
}

export function stopMeeting(): void {
  voiceControl({ t: 'meeting-stop' });
}

export function toggleVoiceNote(): void {
  voiceControl({ t: isRunning(voiceNoteState.peek()) ? 'voicenote-stop' : 'voicenote-start' });
}
