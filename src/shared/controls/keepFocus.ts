/**
 * For `onMouseDown` of what is pressed while a text is written: the focus stays there, and with it the on-screen
 * keyboard.
 */
export function keepFocus(event: MouseEvent): void {
  event.preventDefault();
}
