/*
 * Turns a container of images into a gallery with a modal lightbox, and mirrors its grid
 * attributes onto custom properties. Upgrading lists the images once and marks those outside links
 * as buttons; a click, Enter or Space on one leads through `onActivate` to `open`. The dialog is
 * built on the first opening and kept, with a single large image whose source changes as `step`
 * moves `position` through the list. Opening it and its close event are announced with
 * `tellOverlay`.
 */
import { gridKnobs, mirrorKnobs } from './layout';
import { fadeIn, play } from './motion';
import { button, part, ready, setAttributes, tellOverlay, UpgradingElement } from './runtime';

const growing = [
  { opacity: 0, transform: 'scale(0.96)' },
  { opacity: 1, transform: 'scale(1)' },
];

/** Opens its images in a lightbox. One inside a link stays a link, but is shown in its turn. */
export class OrvuGallery extends UpgradingElement {
  static readonly observedAttributes = Object.keys(gridKnobs);
  private readonly large = document.createElement('img');
  private images: readonly HTMLImageElement[] = [];
  private lightbox: HTMLDialogElement | null = null;
  private position = 0;

  override connectedCallback(): void {
    // Attribute callbacks come only for attributes that are present, so this first pass also
    // clears the properties of absent ones.
    if (!this.wired) mirrorKnobs(this, gridKnobs);
    super.connectedCallback();
  }

  /** An open lightbox goes with it, and tells of that no more. */
  disconnectedCallback(): void {
    if (this.lightbox?.open) tellOverlay();
  }

  attributeChangedCallback(): void {
    mirrorKnobs(this, gridKnobs);
  }

  protected upgrade(): void {
    this.images = [...this.querySelectorAll('img')];
    if (this.images.length === 0) return;
    for (const image of this.images) {
      if (!image.closest('a')) setAttributes(image, { role: 'button', 'aria-haspopup': 'dialog', tabindex: '0' });
    }
    this.addEventListener('click', (event) => this.onActivate(event));
    this.addEventListener('keydown', (event) => {
      if (event.key === 'Enter' || event.key === ' ') this.onActivate(event);
    });
    ready(this);
  }

  private onActivate(event: Event): void {
    const { target } = event;
    // The lightbox is a child of the gallery, so its events bubble up to here. Its large image has
    // no button role and is passed over.
    if (!(target instanceof HTMLImageElement) || target.getAttribute('role') !== 'button') return;
    event.preventDefault();
    // An image with the button role that isn't in the list gives -1, which opens the first one
    // instead.
    this.open(Math.max(0, this.images.indexOf(target)));
  }

  private open(index: number): void {
    this.lightbox ??= this.appendChild(this.dialog());
    const { lightbox } = this;
    this.show(index);
    // A gallery that was moved while it was open has a dialog that is open, but modal no longer.
    lightbox.removeAttribute('open');
    if (lightbox.showModal) lightbox.showModal();
    else lightbox.setAttribute('open', '');
    play(lightbox, growing, '--orvu-dur-3', '--orvu-ease-enter');
    tellOverlay();
  }

  private dialog(): HTMLDialogElement {
    const dialog = part('dialog', 'lightbox', { 'aria-label': this.getAttribute('label') || 'Image viewer' });
    const controls = part('div', 'lightbox-controls', { class: 'orvu-row' });
    controls.append(
      button('prev', 'Previous', (event) => this.step(-1, event)),
      button('next', 'Next', (event) => this.step(1, event)),
      button('close', 'Close', () => (dialog.close ? dialog.close() : dialog.removeAttribute('open'))),
    );
    dialog.append(this.large, controls);
    dialog.addEventListener('keydown', (event) => this.onDialogKey(event));
    dialog.addEventListener('close', tellOverlay);
    return dialog;
  }

  /** Escape is the dialog's own. */
  private onDialogKey(event: KeyboardEvent): void {
    if (event.key === 'ArrowRight') this.step(1, event);
    if (event.key === 'ArrowLeft') this.step(-1, event);
  }

  private show(index: number): void {
    // Wraps at both ends: with 5 images, 5 becomes 0 and -1 becomes 4.
    this.position = (index + this.images.length) % this.images.length;
    const image = this.images[this.position];
    // `currentSrc` is the candidate that the browser picked, and is empty until it has picked one.
    if (image) setAttributes(this.large, { src: image.currentSrc || image.src, alt: image.alt });
  }

  private step(delta: number, event: Event): void {
    event.preventDefault();
    this.show(this.position + delta);
    fadeIn(this.large, '--orvu-dur-2');
  }
}
