/*
 * Shows the player of one meeting: an audio element with its controls, a waveform and a row for
 * each speaker, or a plain hint when no audio was kept. Buttons, waveform and keys act through the
 * playback object, which moves the element; the element's own events then bring back the state
 * that is drawn. The position runs through the `time` signal, which the caller owns and shares
 * with the transcript. Both variants register for seeks under the meeting's path.
 */
import { type Signal, useComputed } from '@preact/signals';
import { useLayoutEffect, useMemo, useState } from 'preact/hooks';
import { fileUrl } from '../../bridge/fileUrl';
import type { TranscriptTiming } from '../../bridge/records/voice';
import { TextButton } from '../../shared/controls/TextButton';
import { formatClock } from '../../shared/dates/clockTexts';
import { keepWriting } from '../../shared/focus';
import { Icon } from '../../shared/icons/Icon';
import type { Moment } from '../meetingIndex/meetingRecord';
import { registerSeekPlayer } from '../meetingIndex/seekLinks';
import { speakerTurns } from '../transcript/speakerTurns';
import { SpeakerTracks, speakerTracks } from './SpeakerTracks';
import { skipSeconds, usePlayback } from './usePlayback';
import { Waveform } from './Waveform';

interface MeetingPlayerProps {
  readonly path: string;
  readonly audio: string | null;
  readonly timing: TranscriptTiming | null;
  readonly moments: readonly Moment[];
  /** The position in seconds, which the player writes and the transcript follows. */
  readonly time: Signal<number>;
  /** As long as the note says that it is, for recordings that don't tell it themselves. */
  readonly seconds: number | null;
  /** Only then does it take keys. */
  readonly shown: boolean;
  /**
   * Called at each play event of the element, so also when playback goes on after a pause.
   */
  readonly onPlay: () => void;
}

/** Plays the recording of a meeting. Every seek into the meeting ends here. */
export function MeetingPlayer({ audio, ...props }: MeetingPlayerProps) {
  // The key gives each recording a component of its own. Without it, the failure, the length and
  // the solo speaker of the last recording would carry over to the next.
  return audio ? <RecordingPlayer key={audio} audio={audio} {...props} /> : <NoRecording path={props.path} />;
}

function NoRecording({ path }: Pick<MeetingPlayerProps, 'path'>) {
  // A seek that finds no player opens the meeting anew, which would throw its reader out of the transcript.
  useLayoutEffect(() => registerSeekPlayer(path, { seek() {} }), [path]);
  return (
    <div class="orvu-voice-player is-empty">
      <p class="orvu-voice-player-hint">No recording kept for this meeting.</p>
    </div>
  );
}

function RecordingPlayer({
  path,
  audio,
  timing,
  moments,
  time,
  shown,
  seconds,
  onPlay,
}: MeetingPlayerProps & { readonly audio: string }) {
  // The playback object outlives renders as long as `time` stays the same signal. A caller that
  // made a new one on each render would close the audio graph each time.
  const playback = usePlayback(path, time, shown);
  // Follows the element's events and not the button, so it is also right when a key, a link or the
  // end of a solo speaker's last range starts or stops the sound.
  const [isPlaying, setPlaying] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  const [ownDuration, setDuration] = useState(0);
  // An own length of 0 means that it isn't known yet. With 0 from the element and 1800 from the
  // note, the player reckons with 1800 seconds. With neither it is 0, and then the speaker rows
  // stay away and a click on the waveform does nothing.
  const duration = ownDuration || (seconds ?? 0);
  // Holds a speaker's number. Null stands for everyone, since 0 and -1 can both be speakers; with
  // null no track matches, and `advance` gets no ranges to keep to.
  const [solo, setSolo] = useState<number | null>(null);
  // Kept between renders because each time update looks through these tracks for the solo
  // speaker's ranges. Without timing the list is empty and no rows are drawn.
  const tracks = useMemo(() => speakerTracks(timing ? speakerTurns(timing) : []), [timing]);
  // Handed to the markup as a signal, so a time update changes this text without rendering the
  // whole player again.
  const position = useComputed(() => formatClock(time.value));
  const playLabel = isPlaying ? 'Pause (Space)' : 'Play (Space)';
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: whoever is writing goes on after a press
    <div class="orvu-bar orvu-voice-player" onMouseDown={keepWriting}>
      {/* biome-ignore lint/a11y/useMediaCaption: the transcript stands under it */}
      <audio
        ref={playback.element}
        crossOrigin="anonymous"
        preload="metadata"
        src={fileUrl(audio)}
        onPlay={() => {
          setPlaying(true);
          onPlay();
        }}
        onPause={() => setPlaying(false)}
        onError={() => setFailed(true)}
        onDurationChange={({ currentTarget: { duration } }) => setDuration(Number.isFinite(duration) ? duration : 0)}
        onTimeUpdate={() => playback.advance(tracks.find(({ spk }) => spk === solo)?.ranges)}
      />
      {hasFailed && <p class="orvu-voice-player-hint">The recording can't be played: {audio}</p>}
      <div class="orvu-voice-controls">
        <button
          type="button"
          class="orvu-btn mod-icon mod-primary orvu-voice-play"
          aria-label={playLabel}
          title={playLabel}
          onClick={playback.toggle}
        >
          <Icon name={isPlaying ? 'pause' : 'play'} size={18} />
        </button>
        <span class="orvu-voice-clock">
          <span>{position}</span> / {formatClock(duration)}
        </span>
        <TextButton
          mods="mod-ghost"
          label="−15"
          title="Back 15 seconds (←)"
          onClick={() => playback.skip(-skipSeconds)}
        />
        <TextButton
          mods="mod-ghost"
          label="+15"
          title="Forward 15 seconds (→)"
          onClick={() => playback.skip(skipSeconds)}
        />
        <TextButton
          mods="mod-ghost orvu-voice-rate"
          label={`${playback.rate.value}×`}
          title="Speed (, and .)"
          onClick={playback.nextRate}
        />
      </div>
      <Waveform peaks={timing?.peaks} moments={moments} time={time} duration={duration} onSeek={playback.seek} />
      {tracks.length > 0 && duration > 0 && (
        <SpeakerTracks tracks={tracks} duration={duration} solo={solo} onSolo={setSolo} />
      )}
    </div>
  );
}
