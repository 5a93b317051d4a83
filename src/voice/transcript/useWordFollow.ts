import { effect, type ReadonlySignal, type Signal, useSignal } from '@preact/signals';
import type { RefObject } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import type { TranscriptTiming } from '../../bridge/records/voice';
import { wantsLessMotion } from '../../shared/wantsLessMotion';
import { scrollParent } from '../../shared/windowedList/scrollParent';
import { wordIndexAt } from './wordTimes';

/** Scroll events this soon after the pane's own scrolling are not the reader's. */
const ownScrollMs = 400;

/** Until the finger that has pressed something won't press it again. */
const pressRestMs = 600;

/** Brings an element to the middle of what the player, which sticks above it, leaves to see. Far ways aren't animated. */
export function scrollToCentre(element: Element, pane: HTMLElement, isSmooth: boolean): void {
  const scroller = scrollParent(pane);
  const view = scroller.getBoundingClientRect();
  const covered = pane.parentElement?.querySelector(':scope > .orvu-bar')?.clientHeight ?? 0;
  const { top, height } = element.getBoundingClientRect();
  const way = top + height / 2 - (view.top + covered + view.bottom) / 2;
  if (Math.abs(way) < 1) return;
  const glides = isSmooth && Math.abs(way) < view.height && !wantsLessMotion();
  scroller.scrollBy({ top: way, behavior: glides ? 'smooth' : 'instant' });
}

/**
 * Marks the word that is being played, without drawing the pane again, and keeps it in view while the answered signal
 * is true. Scrolling by hand makes it false.
 */
export function useWordFollow(
  pane: RefObject<HTMLElement | null>,
  timing: TranscriptTiming | null,
  time: ReadonlySignal<number>,
): Signal<boolean> {
  const follows = useSignal(true);
  useLayoutEffect(() => {
    const element = pane.current;
    if (!element || !timing) return;
    const words = element.querySelectorAll('[data-w]');
    let current: Element | undefined;
    let ownScrollEnd = 0;
    let lastPress = -Infinity;
    let pressTimer: ReturnType<typeof setTimeout> | undefined;

    const scrollToCurrent = () => {
      // Hidden behind the note, the pane shares its scroller with that.
      if (!current || !follows.peek() || element.offsetParent === null) return;
      ownScrollEnd = performance.now() + ownScrollMs;
      scrollToCentre(current, element, true);
    };

    /** The player scrolls until it sticks: "+15" would leave the finger that taps it five times. */
    const scrollOncePressed = () => {
      clearTimeout(pressTimer);
      const rest = lastPress + pressRestMs - performance.now();
      if (rest > 0) pressTimer = setTimeout(scrollOncePressed, rest);
      else scrollToCurrent();
    };

    // Whoever returns to what is playing is taken there at once, though the text may still glide from the last swipe.
    const stopReturning = effect(() => {
      if (follows.value) scrollToCurrent();
    });

    const stopMarking = effect(() => {
      const word = words[wordIndexAt(timing, time.value)];
      if (word === current) return;
      current?.classList.remove('is-current');
      word?.classList.add('is-current');
      current = word;
      scrollOncePressed();
    });

    const stopFollowing = () => {
      follows.value = false;
    };
    const onScroll = ({ target, timeStamp }: Event) => {
      if (target !== scrollParent(element) || element.offsetParent === null) return;
      if (timeStamp < ownScrollEnd) ownScrollEnd = performance.now() + ownScrollMs;
      else stopFollowing();
    };
    const listening = new AbortController();
    const options = { passive: true, signal: listening.signal };
    document.addEventListener('scroll', onScroll, { ...options, capture: true });
    const onPress = ({ timeStamp }: Event) => {
      lastPress = timeStamp;
    };
    document.addEventListener('pointerdown', onPress, { ...options, capture: true });
    // While words follow each other closely, the pane's own scrolling never rests: the hand has to be seen itself.
    element.addEventListener('wheel', stopFollowing, options);
    element.addEventListener('pointercancel', stopFollowing, options);
    return () => {
      listening.abort();
      clearTimeout(pressTimer);
      stopMarking();
      stopReturning();
      current?.classList.remove('is-current');
    };
  }, [pane, timing, time]);
  return follows;
}
