/**
 * Takes what is typed while a note is being made, and keeps the on-screen keyboard up for it. Without it, a second Enter
 * would press the button that the focus went back to.
 */
export class TypeAhead {
  readonly #before = document.activeElement;
  readonly #field = document.createElement('textarea');

  constructor() {
    this.#field.className = 'phone-type-ahead';
    this.#field.setAttribute('aria-label', 'New note');
    document.body.append(this.#field);
    this.#field.focus({ preventScroll: true });
  }

  /** Goes on in a text, with all that was typed so far. */
  moveTo(text: HTMLElement): void {
    const typed = this.#field.value;
    this.#field.remove();
    text.focus();
    if (typed === '') return;
    // Pasting is the one way into an editor that takes line breaks as they are.
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', typed);
    text.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  }

  /** For a note that is open, but isn't written in at once: the button behind it must get no keys. */
  end(): void {
    this.#field.remove();
  }

  /** For a note that isn't made. */
  giveUp(): void {
    this.end();
    if (this.#before instanceof HTMLElement) this.#before.focus({ preventScroll: true });
  }
}
