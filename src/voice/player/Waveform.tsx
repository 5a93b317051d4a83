/*
 * Draws the loudness of a recording as a row of bars that also serves as its position slider. The
 * levels are first brought down, or stretched, to a fixed number of bars; the current time then
 * decides how many count as played and where the head stands. Clicks on the bars and on the stars
 * above them are turned into seconds and go to the caller, which moves the sound and so the time
 * that comes back in.
 */
import type { ReadonlySignal } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { formatClock } from '../../shared/dates/clockTexts';
import type { Moment } from '../meetingIndex/meetingRecord';

const waveformBarCount = 160;
/**
 * A silent slice still shows as a low bar: level 0 is drawn at 6 percent, level 255 at 100.
 */
const leastBarPercent = 6;

/** The loudest level in each of 160 equal slices; none without levels. */
export function waveformBars(levels: readonly number[] = []): readonly number[] {
  if (levels.length === 0) return [];
  return Array.from({ length: waveformBarCount }, (_, bar) => {
    // With 1600 levels, bar 3 covers levels 30 to 39.
    const from = Math.floor((bar * levels.length) / waveformBarCount);
    // With fewer levels than bars a slice could come out empty, so it takes at least one level.
    // With 80 levels, bars 0 and 1 both show level 0.
    const to = Math.max(Math.floor(((bar + 1) * levels.length) / waveformBarCount), from + 1);
    return levels.slice(from, to).reduce((loudest, level) => Math.max(loudest, level), 0);
  });
}

/** How far a time lies into a recording, in percent; 0 while its length is unknown. */
export function percentOf(seconds: number, duration: number): number {
  // A time past the end stays at the edge: 1810 seconds of 1800 give 100. There is no lower bound,
  // so a negative time gives a negative share.
  return duration > 0 ? Math.min(100, (seconds / duration) * 100) : 0;
}

interface WaveformProps {
  readonly peaks: readonly number[] | undefined;
  readonly moments: readonly Moment[];
  readonly time: ReadonlySignal<number>;
  readonly duration: number;
  readonly onSeek: (seconds: number, play: boolean) => void;
}

/** The loudness of a recording as its position slider, with a star above each moment. */
export function Waveform({ peaks, moments, time, duration, onSeek }: WaveformProps) {
  const levels = useMemo(() => waveformBars(peaks), [peaks]);
  const played = percentOf(time.value, duration);
  // Rounded up, so the bar that the head stands in counts as played: at 50.1 percent of 160 bars
  // that makes 81. At 0 none is.
  const playedBars = Math.ceil((played * levels.length) / 100);
  // The time changes far more often than the number of played bars, so the bars are built anew
  // only when that number or the levels change.
  const bars = useMemo(
    () =>
      levels.map((level, index) => (
        <i
          // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place
          key={index}
          class={classNames('orvu-voice-wave-bar', index < playedBars && 'is-played')}
          style={{ '--size': `${Math.max(leastBarPercent, percentOf(level, 255))}%` }}
        />
      )),
    [levels, playedBars],
  );
  const seekToClick = (event: MouseEvent & { readonly currentTarget: HTMLElement }) => {
    const { left, width } = event.currentTarget.getBoundingClientRect();
    // A click 200 pixels into a width of 800 seeks to second 300 of 1200. The false leaves a
    // paused recording paused, while a star starts it.
    if (width > 0 && duration > 0) onSeek(((event.clientX - left) / width) * duration, false);
  };
  return (
    <div class="orvu-voice-position">
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the player takes the arrow keys of the whole screen */}
      <div
        class={classNames('orvu-voice-wave', levels.length === 0 && 'is-flat')}
        role="slider"
        aria-label="Position"
        aria-valuemin={0}
        aria-valuemax={Math.floor(duration)}
        aria-valuenow={Math.floor(time.value)}
        tabIndex={0}
        onClick={seekToClick}
      >
        {bars}
        <i class="orvu-voice-wave-head" style={{ '--at': `${played}%` }} />
      </div>
      {duration > 0 &&
        moments.map(({ t, title }) => (
          <button
            key={`${t} ${title}`}
            type="button"
            class="orvu-voice-wave-star"
            style={{ '--at': `${percentOf(t, duration)}%` }}
            title={`${title || 'Moment'} · ${formatClock(t)}`}
            aria-label={`Moment ${title} at ${formatClock(t)}`}
            onClick={() => onSeek(t, true)}
          >
            ★
          </button>
        ))}
    </div>
  );
}
