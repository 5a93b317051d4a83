/*
 * Turns the typed text into the indices of the turns that hold it, then lets a layout effect put a
 * class on their elements and scroll to the current one. An index in `blocks` serves as a position
 * among the pane's `[data-block]` elements, so both must keep the same order.
 */
import type { RefObject } from 'preact';
import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import { isImeKey } from '../../shared/keyboard';
import { searchKey } from '../../shared/text/searchKey';
import type { SpeakerTurn } from './speakerTurns';
import { scrollToCentre } from './useWordFollow';

interface TranscriptSearchProps {
  readonly pane: RefObject<HTMLElement | null>;
  readonly blocks: readonly SpeakerTurn[];
  readonly onClose: () => void;
}

/** Finds the turns that hold a text, marks them in the pane, and goes from one to the next. */
export function TranscriptSearch({ pane, blocks, onClose }: TranscriptSearchProps) {
  const field = useRef<HTMLInputElement>(null);
  const [query, setQuery] = useState('');
  const [position, setPosition] = useState(0);
  const matches = useMemo(() => {
    // Every text includes the empty string, so a blank query has to be caught or it would match
    // all turns.
    const wanted = searchKey(query.trim());
    return wanted === '' ? [] : blocks.flatMap(({ text }, index) => (searchKey(text).includes(wanted) ? [index] : []));
  }, [blocks, query]);
  // `position` may run past either end: of 3 matches, -1 gives 2 and 3 gives 0. Without matches
  // this is NaN, which finds no element to scroll to.
  const current = ((position % matches.length) + matches.length) % matches.length;

  useLayoutEffect(() => field.current?.focus({ preventScroll: true }), []);
  // Marked in place: drawing a long transcript again for each letter would be felt.
  useLayoutEffect(() => {
    const element = pane.current;
    if (!element) return;
    const turns = element.querySelectorAll('[data-block]');
    const found = matches.flatMap((index) => turns[index] ?? []);
    for (const turn of found) turn.classList.add('is-match');
    if (found[current]) scrollToCentre(found[current], element, false);
    return () => {
      for (const turn of found) turn.classList.remove('is-match');
    };
  }, [pane, matches, current]);

  const onKeyDown = (event: KeyboardEvent) => {
    // While an input method composes, Enter and Escape belong to it.
    if (isImeKey(event)) return;
    if (event.key === 'Enter') setPosition((before) => before + (event.shiftKey ? -1 : 1));
    else if (event.key === 'Escape') onClose();
    else return;
    // Reached for Enter and Escape alone, so other keys still type.
    event.preventDefault();
  };
  return (
    <div class="orvu-voice-find">
      <input
        ref={field}
        type="search"
        placeholder="Search the transcript"
        aria-label="Search the transcript"
        value={query}
        onInput={(event) => {
          setQuery(event.currentTarget.value);
          setPosition(0);
        }}
        onKeyDown={onKeyDown}
      />
      <output>{matches.length === 0 ? '0' : `${current + 1} / ${matches.length}`}</output>
      <button type="button" class="orvu-btn mod-icon mod-ghost" aria-label="Close search" onClick={onClose}>
        ×
      </button>
    </div>
  );
}
