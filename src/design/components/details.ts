/*
 * Wipes the panel of a disclosure while the browser keeps charge of the `details` element.
 * `upgrade` adopts or builds that element and moves the content into the panel; a press on the
 * summary then goes through `onClick` to `reveal`. Opening is left to the browser, but closing
 * waits for the wipe, because a closed `details` no longer shows its content.
 */
import { play } from './motion';
import { closestTo, part, ready, setState, UpgradingElement } from './runtime';

// A clip costs no layout, as a changing height would in every frame.
const shut = { clipPath: 'inset(0 0 100% 0)', opacity: 0 };
const open = { clipPath: 'inset(0 0 0 0)', opacity: 1 };

/** A native disclosure whose panel wipes in and out. It adopts a `details` child, or makes one from `summary`. */
export class OrvuDetails extends UpgradingElement {
  private readonly panel = part('div', 'panel');
  private animation: Animation | null = null;

  protected upgrade(): void {
    const authored = this.querySelector<HTMLDetailsElement>(':scope > details:last-of-type');
    const label = this.getAttribute('summary');
    if (!authored && label === null) return;
    const details = authored ? this.adopt(authored) : this.wrapChildren(label ?? '');
    details.open ||= this.hasAttribute('open');
    setState(this, details.open ? 'open' : 'closed');
    details.addEventListener('click', (event) => this.onClick(details, event));
    ready(this);
  }

  private adopt(details: HTMLDetailsElement): HTMLDetailsElement {
    // The summary has to stay a direct child of `details`, or it would no longer work as its
    // heading.
    this.panel.append(...[...details.childNodes].filter(({ nodeName }) => nodeName !== 'SUMMARY'));
    details.append(this.panel);
    return details;
  }

  private wrapChildren(label: string): HTMLDetailsElement {
    const details = document.createElement('details');
    details.appendChild(document.createElement('summary')).textContent = label;
    this.panel.append(...this.childNodes);
    details.append(this.panel);
    return this.appendChild(details);
  }

  private onClick(details: HTMLDetailsElement, event: MouseEvent): void {
    // The innermost match decides, so a link or control within the summary doesn't toggle. The
    // parent check leaves out the summary of a nested disclosure.
    const pressed = closestTo(event, 'summary, a, button, input, label, select, textarea');
    if (pressed?.localName !== 'summary' || pressed.parentNode !== details) return;
    // The click arrives before the browser toggles, so `open` still holds the old state.
    const opening = !details.open;
    setState(this, opening ? 'open' : 'closed');
    const animation = this.reveal(opening);
    if (opening) return;
    event.preventDefault();
    const close = () => details.removeAttribute('open');
    if (animation) animation.onfinish = close;
    else close();
  }

  private reveal(opening: boolean): Animation | null {
    // A cancelled animation doesn't call `onfinish`, so an earlier closing can't shut the panel in
    // the middle of a newer wipe.
    this.animation?.cancel();
    this.animation = opening
      ? play(this.panel, [shut, open], '--orvu-dur-2', '--orvu-ease-enter')
      : play(this.panel, [open, shut], '--orvu-dur-1', '--orvu-ease-exit');
    return this.animation;
  }
}
