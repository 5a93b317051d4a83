import { groupBy } from '../../shared/groupBy';
import { userHue } from '../../shared/text/textHues';
import type { SpeakerTurn } from '../transcript/speakerTurns';
import type { TimeRange } from './usePlayback';
import { percentOf } from './Waveform';

/** All that one person says in a recording. */
export interface SpeakerTrack {
  /** -1 for those who were not told apart. */
  readonly spk: number;
  readonly name: string;
  readonly ranges: readonly TimeRange[];
  readonly secs: number;
}

const leastSegmentPercent = 0.3;

/** When each person speaks, in the order in which they first do. */
export function speakerTracks(turns: readonly SpeakerTurn[]): readonly SpeakerTrack[] {
  return [...groupBy(turns, (turn) => turn.spk ?? -1)].map(([spk, ranges]) => ({
    spk,
    name: ranges[0]?.speaker ?? '',
    ranges,
    secs: ranges.reduce((sum, { s, e }) => sum + e - s, 0),
  }));
}

interface SpeakerTracksProps {
  readonly tracks: readonly SpeakerTrack[];
  readonly duration: number;
  /** The one who is played alone. */
  readonly solo: number | null;
  readonly onSolo: (spk: number | null) => void;
}

/** Who spoke when, and how much. A press on a row plays that person alone. */
export function SpeakerTracks({ tracks, duration, solo, onSolo }: SpeakerTracksProps) {
  const total = tracks.reduce((sum, { secs }) => sum + secs, 0);
  return (
    <div class="orvu-voice-speakers">
      {tracks.map(({ spk, name, ranges, secs }) => (
        <button
          key={spk}
          type="button"
          class="orvu-voice-speaker"
          aria-pressed={spk === solo}
          title={spk === solo ? 'Play everyone' : `Play only ${name}`}
          style={{ '--orvu-voice-h': userHue(name) }}
          onClick={() => onSolo(spk === solo ? null : spk)}
        >
          <span class="orvu-voice-speaker-name">{name}</span>
          <span class="orvu-voice-speaker-track">
            {ranges.map(({ s, e }) => (
              <span
                key={s}
                class="orvu-voice-speaker-seg"
                style={{
                  '--at': `${percentOf(s, duration)}%`,
                  '--size': `${Math.max(leastSegmentPercent, percentOf(e - s, duration))}%`,
                }}
              />
            ))}
          </span>
          <span class="orvu-voice-speaker-share">{total > 0 && `${Math.round(percentOf(secs, total))}%`}</span>
        </button>
      ))}
    </div>
  );
}
