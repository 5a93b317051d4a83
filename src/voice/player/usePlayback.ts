import { type Signal, signal } from '@preact/signals';
import type { RefObject } from 'preact';
import { useEffect, useLayoutEffect, useMemo, useRef } from 'preact/hooks';
import { isTypingTarget } from '../../shared/keyboard';
import { clampNumber } from '../../shared/recordRules';
import { registerSeekPlayer } from '../meetingIndex/seekLinks';
import { monoMixGraph } from './monoMixGraph';

const playbackRates: readonly number[] = [0.75, 1, 1.25, 1.5, 1.75, 2, 2.5, 3];

export const skipSeconds = 15;

/** A stretch of a recording, in seconds. */
export interface TimeRange {
  readonly s: number;
  readonly e: number;
}

function createPlayback(element: RefObject<HTMLAudioElement | null>, time: Signal<number>) {
  const rate = signal(1);
  let graph: AudioContext | null = null;

  function play(audio: HTMLAudioElement): void {
    graph ??= monoMixGraph(audio);
    graph?.resume().catch(() => {});
    // What can't be played says so by its error event; a play that a pause cut short is no failure.
    audio.play().catch(() => {});
  }

  function seek(seconds: number, plays: boolean): void {
    const audio = element.current;
    if (!audio) return;
    // WebKit knows the length of an Ogg file only once it has played, and says 0 until then.
    const isLengthKnown = Number.isFinite(audio.duration) && audio.duration > 0;
    const target = clampNumber(seconds, 0, isLengthKnown ? audio.duration : Number.POSITIVE_INFINITY);
    audio.currentTime = target;
    time.value = target;
    if (plays) play(audio);
  }

  function setRate(next: number): void {
    rate.value = next;
    if (element.current) element.current.playbackRate = next;
  }

  const rateAt = (step: number) => playbackRates[playbackRates.indexOf(rate.peek()) + step];

  return {
    element,
    rate,
    seek,
    toggle(): void {
      if (element.current?.paused) play(element.current);
      else element.current?.pause();
    },
    skip: (seconds: number) => seek((element.current?.currentTime ?? 0) + seconds, false),
    /** Stops at the slowest and the fastest. */
    stepRate: (step: -1 | 1) => setRate(rateAt(step) ?? rate.peek()),
    /** Goes round. */
    nextRate: () => setRate(rateAt(1) ?? Math.min(...playbackRates)),
    /** For each time update. With `only`, whatever lies outside those ranges is left out. */
    advance(only: readonly TimeRange[] | undefined): void {
      const audio = element.current;
      if (!audio) return;
      const position = audio.currentTime;
      time.value = position;
      if (!only || audio.paused) return;
      const next = only.find(({ e }) => position < e);
      if (!next) audio.pause();
      // Chromium reports the position after a seek to the microsecond, and so perhaps just before its target.
      else if (position < next.s - 0.001) seek(next.s, false);
    },
    close(): void {
      graph?.close().catch(() => {});
    },
  };
}

export type Playback = ReturnType<typeof createPlayback>;

const keyActions: Readonly<Record<string, (playback: Playback) => void>> = {
  ' ': (playback) => playback.toggle(),
  ArrowLeft: (playback) => playback.skip(-skipSeconds),
  ArrowRight: (playback) => playback.skip(skipSeconds),
  ',': (playback) => playback.stepRate(-1),
  '.': (playback) => playback.stepRate(1),
};

function onKey(event: KeyboardEvent, playback: Playback): void {
  const { target, key } = event;
  const action = keyActions[key];
  if (!action || event.metaKey || event.ctrlKey || event.altKey || !(target instanceof Element)) return;
  if (!playback.element.current?.closest('.orvu-leaf')?.contains(target)) return;
  if (isTypingTarget(target)) return;
  if (key === ' ' && target.closest('button, a, summary')) return;
  event.preventDefault();
  action(playback);
}

/** Drives the audio element of a meeting: by the answered functions, by links into the recording, and by keys. */
export function usePlayback(path: string, time: Signal<number>, shown: boolean): Playback {
  const element = useRef<HTMLAudioElement>(null);
  const playback = useMemo(() => createPlayback(element, time), [time]);
  useLayoutEffect(() => playback.close, [playback]);
  useLayoutEffect(() => registerSeekPlayer(path, playback), [path, playback]);
  useEffect(() => {
    if (!shown) return;
    const listener = (event: KeyboardEvent) => onKey(event, playback);
    document.addEventListener('keydown', listener);
    return () => document.removeEventListener('keydown', listener);
  }, [shown, playback]);
  return playback;
}
