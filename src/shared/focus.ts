import { isTypingTarget } from './keyboard';

/**
 * For `onMouseDown` of what is pressed while a text is written: the focus stays there, and with it the on-screen
 * keyboard.
 */
export function keepFocus(event: MouseEvent): void {
  event.preventDefault();
}

/**
 * Like `keepFocus`, for what takes keys itself once it was pressed: only a text that is being written keeps the focus.
 * Without it the keyboard would go, and the layout move under the finger, before the click comes.
 */
export function keepWriting(event: MouseEvent): void {
  if (isTypingTarget(document.activeElement)) keepFocus(event);
}

/**
 * Focuses an element when nothing in the page has the focus, as after a button that closed its own panel. Takes it
 * neither from the app around the page nor from what took it by itself. The browser decides whether that is shown, unless
 * `options` do: it counts whoever has typed as one who moves by keys.
 */
export function takeLostFocus(element: HTMLElement | null | undefined, options: FocusOptions = {}): void {
  if (document.activeElement === document.body && document.hasFocus())
    element?.focus({ preventScroll: true, ...options });
}
