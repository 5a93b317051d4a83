/*
 * Builds the menu for starting or stopping a recording and for transcribing a file.
 */
import type { MenuEntry } from '../../shared/menu/menuState';
import {
  isMeetingRecording,
  isVoiceNoteRecording,
  startMeeting,
  stopMeeting,
  toggleVoiceNote,
} from '../commands/record';
import { pickAndTranscribe } from '../commands/transcribe';

export function recordMenu(): MenuEntry[] {
  // Labels and actions are fixed when this runs, so call it anew for each opening or it may offer
  // to start what already runs.
  return [
    isMeetingRecording()
      ? { label: 'Stop recording', icon: 'square', run: stopMeeting }
      : { label: 'Record a meeting', icon: 'circle-dot', run: startMeeting },
    isVoiceNoteRecording()
      ? { label: 'Stop the voice note', icon: 'square', run: toggleVoiceNote }
      : { label: 'Record a voice note', icon: 'mic', run: toggleVoiceNote },
    { label: 'Transcribe a file…', icon: 'file-audio', run: pickAndTranscribe },
  ];
}
