/*
 * Shows the running clock and the controls while a note is being recorded, and nothing once no
 * recorder belongs to its path. The elapsed time and the paused state are read from the recorder,
 * and the buttons send commands to the engine without changing either here. Two things belong to
 * the mounted bar itself: the consent reminder, which a timer takes away, and a key listener on
 * the whole document.
 */
import { useEffect, useState } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { TextButton } from '../../shared/controls/TextButton';
import { copyToClipboard } from '../../shared/copyToClipboard';
import { formatClock } from '../../shared/dates/clockTexts';
import { keepFocus } from '../../shared/focus';
import { ignoreSecondTap } from '../../shared/secondTap';
import { stopRecorder } from '../commands/record';
import { voiceControl } from '../engine/voiceRequest';
import { recorderOf, voicePerson } from '../engine/voiceState';

const consentNoticeMs = 30_000;
const defaultConsentMessage = "Heads up: I'm recording this call for my notes.";

function addMoment(): void {
  ignoreSecondTap();
  voiceControl({ t: 'meeting-moment', title: null });
}

/**
 * Ctrl or Cmd with Shift and M. With Shift held the key arrives as "M", hence the lower case.
 */
function onKeyDown(event: KeyboardEvent): void {
  if (!(event.ctrlKey || event.metaKey) || !event.shiftKey || event.key.toLowerCase() !== 'm') return;
  event.preventDefault();
  addMoment();
}

/** The clock and the controls of the recording that goes into this note. */
export function LiveRecordingBar({ path }: { readonly path: string }) {
  // Counts from the mounting of the bar, not from the start of the recording, so a bar that is
  // mounted again shows the reminder for another 30 seconds.
  const [isNew, setNew] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setNew(false), consentNoticeMs);
    document.addEventListener('keydown', onKeyDown);
    // The same function must go to both listener calls. One left behind would add a second moment
    // at each press after the bar is mounted again.
    return () => {
      clearTimeout(timer);
      document.removeEventListener('keydown', onKeyDown);
    };
  }, []);
  const recording = recorderOf(path);
  // Stands below the hooks, which must run in the same order at each render.
  if (!recording) return null;
  // While this is null the reminder shows and the default message is copied: only an explicit
  // false hides the reminder.
  const person = voicePerson.value;
  const isPaused = recording.state === 'paused';
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: whoever is writing goes on after a press
    <div class="orvu-voice-livebar" onMouseDown={keepFocus}>
      {isNew && person?.consentReminder !== false && (
        <div class="orvu-voice-consent">
          <span>Let everyone know you're recording.</span>
          <TextButton
            label="Copy a message"
            onClick={() => void copyToClipboard(person?.consentMessage ?? defaultConsentMessage)}
          />
        </div>
      )}
      <span class={classNames('orvu-voice-livebar-dot', isPaused && 'is-paused')} aria-hidden="true" />
      <span class="orvu-voice-livebar-clock" role="timer">
        {formatClock(recording.elapsedMs / 1000)}
      </span>
      {recording.kind === 'meeting' && (
        <TextButton
          label={isPaused ? 'Resume' : 'Pause'}
          onClick={() => voiceControl({ t: isPaused ? 'meeting-resume' : 'meeting-pause' })}
        />
      )}
      <TextButton label="Stop" mods="mod-danger" onClick={() => stopRecorder(recording)} />
      {recording.kind === 'meeting' && (
        <TextButton label="★ Add moment" title="Add moment (Ctrl+Shift+M)" onClick={addMoment} />
      )}
    </div>
  );
}
