import type { BoardSession } from '../session';

/** Gives the board the keyboard, without scrolling and without a focus ring. */
export function focusBoard({ root }: BoardSession): void {
  root?.focus({ preventScroll: true, focusVisible: false });
}

/** Whether the board, or something on it, has the focus. */
export function boardHasFocus({ root }: BoardSession): boolean {
  return root?.contains(document.activeElement) ?? false;
}

/** A board inside a note leaves fingers and wheel to the note until it was tapped. */
export function isIdleEmbed(session: BoardSession): boolean {
  return session.mode.peek() === 'embed' && !boardHasFocus(session);
}

/** Whether an element belongs to the card whose text is being edited, or to a popup of its editor. */
export function isInEditedCard({ editing }: BoardSession, target: EventTarget | null): boolean {
  if (!(target instanceof Element)) return false;
  const card = target.closest('[data-canvas-node]');
  return target.closest('.cm-tooltip') !== null || card?.getAttribute('data-canvas-node') === editing.peek();
}
