import type { RefObject } from 'preact';
import { useLayoutEffect } from 'preact/hooks';

/**
 * Leaves the field that is being typed in, as a tap beside it would: titles, cells, properties and labels are stored
 * when they are left, and the phone's "back" leaves nothing. Texts in an editor save themselves and keep the caret.
 */
export function finishOpenField(): void {
  const field = document.activeElement;
  if (field instanceof HTMLElement && field.matches('input, textarea, [contenteditable]:not(.cm-content)'))
    field.blur();
}

/**
 * Leaves the field that is being typed in before `place` goes away: the field itself, or what holds it. A hook that closes
 * what it writes to, such as an editor, has to stand behind this one.
 */
export function useFinishedFields(place: RefObject<HTMLElement | null>): void {
  useLayoutEffect(
    () => () => {
      if (place.current?.contains(document.activeElement)) finishOpenField();
    },
    [place],
  );
}
