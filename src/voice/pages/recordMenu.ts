import type { MenuEntry } from '../../shared/menu/menuState';
import { isMeetingRecording, startMeeting, stopMeeting, toggleVoiceNote } from '../commands/record';
import { pickAndTranscribe } from '../commands/transcribe';

export function recordMenu(): MenuEntry[] {
  return [
    isMeetingRecording()
      ? { label: 'Stop recording', icon: 'square', run: stopMeeting }
      : { label: 'Record a meeting', icon: 'circle-dot', run: startMeeting },
    { label: 'Record a voice note', icon: 'mic', run: toggleVoiceNote },
    { label: 'Transcribe a file…', icon: 'file-audio', run: pickAndTranscribe },
  ];
}
