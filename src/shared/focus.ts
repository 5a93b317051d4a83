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

const pressable = 'button, a[href], [tabindex="0"]';

/**
 * Remembers a place that has the focus. What it answers gives the focus back: to the same element, or when that has gone,
 * such as the row of a finished task, to the nearest one beside it.
 */
export function rememberFocus(element: Element | null): (options?: FocusOptions) => void {
  const near: Element[] = [];
  for (let at = element; at && at !== document.body; at = at.parentElement)
    near.push(...[at, at.nextElementSibling, at.previousElementSibling].filter((found) => found !== null));
  return (options) => {
    const left = near.find((found) => found.isConnected);
    const target = left === element || left?.matches(pressable) ? left : left?.querySelector(pressable);
    if (target instanceof HTMLElement) target.focus({ preventScroll: true, ...options });
  };
}
