import { newElement } from '../html/newElement';
import { copiedMarkup } from './copyOf';
import { iconMarkup } from './iconSprite';

/** A glyph as an element, for what an editor draws without components. */
export function iconElement(name: string): Node {
  return copiedMarkup(iconMarkup(name));
}

/** Runs `action` when the button is pressed. The focus, and with it the on-screen keyboard, stays where it is. */
export function actOnPress(button: HTMLElement, action: () => void): void {
  button.addEventListener('mousedown', (event) => {
    event.preventDefault();
    // Screen readers may send the events of a mouse as well, without a count of presses. Then the click counts.
    if (event.button === 0 && (event.detail > 0 || !event.isTrusted)) action();
  });
  // Keys and screen readers press without a mouse.
  button.addEventListener('click', (event) => {
    if (event.detail === 0) action();
  });
}

/** A button with nothing but a glyph, in an editor or beside one. */
export function makeIconButton(
  icon: string,
  title: string,
  action: () => void,
  className = 'orvu-btn mod-icon mod-ghost',
): HTMLButtonElement {
  const button = newElement('button', { type: 'button', className, title, ariaLabel: title }, iconElement(icon));
  actOnPress(button, action);
  return button;
}
