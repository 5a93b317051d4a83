import { fadeIn } from './motion';
import { button, ready, setState, UpgradingElement } from './runtime';

const COPIED_FOR_MS = 1600;

/** Leaves the reader one key away from copying by hand. */
function selectSource(source: Element): void {
  try {
    getSelection()?.selectAllChildren(source);
  } catch {
    // The button says that the copy failed all the same.
  }
}

/** Adds a copy button to the code block inside it. */
export class OrvuCopy extends UpgradingElement {
  /** The only live region, so that the confirmation is read out without the button. */
  private readonly caption = document.createElement('span');
  private resetTimer: number | undefined;

  disconnectedCallback(): void {
    clearTimeout(this.resetTimer);
  }

  protected upgrade(): void {
    const source = this.querySelector('pre, code');
    if (!source) return;
    this.caption.setAttribute('aria-live', 'polite');
    this.caption.textContent = 'Copy';
    this.appendChild(button('copy', '', () => void this.copy(source))).append(this.caption);
    ready(this);
  }

  private async copy(source: Element): Promise<void> {
    try {
      await navigator.clipboard.writeText(source.textContent);
      this.flash('copied', 'Copied');
    } catch {
      selectSource(source);
      this.flash('error', 'Copy failed — text selected');
    }
  }

  private flash(state: 'copied' | 'error', text: string): void {
    setState(this, state);
    this.caption.textContent = text;
    fadeIn(this.caption, '--orvu-dur-1', '--orvu-ease-state');
    clearTimeout(this.resetTimer);
    this.resetTimer = window.setTimeout(() => {
      setState(this, null);
      this.caption.textContent = 'Copy';
    }, COPIED_FOR_MS);
  }
}
