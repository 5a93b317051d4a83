import { idsOfFragment, isLinkedTo } from './fragment';
import { ready, UpgradingElement } from './runtime';

interface Entry {
  readonly link: Element;
  readonly target: Element;
}

/** A section is being read once its heading has passed this part of the viewport's height. */
const readingLine = 0.3;
/** From far above down to that line: a band around the line would miss headings that cross it between two frames. */
const rootMargin = '500% 0px -70% 0px';

function entriesOf(link: Element): Entry[] {
  const ids = idsOfFragment(link.getAttribute('href')?.split('#')[1] ?? '');
  const target = ids.map((id) => document.getElementById(id)).find(Boolean);
  return target ? [{ link, target }] : [];
}

/** Marks the link of the section that is being read. */
export class OrvuToc extends UpgradingElement {
  private entries: readonly Entry[] = [];
  private observer: IntersectionObserver | null = null;
  private marked: Element | undefined;

  disconnectedCallback(): void {
    this.observer?.disconnect();
    window.removeEventListener('hashchange', this.fromHash);
    this.wired = false;
  }

  protected upgrade(): void {
    this.entries = [...this.querySelectorAll('a[href*="#"]')].flatMap(entriesOf);
    if (this.entries.length === 0) return;
    ready(this);
    if (typeof IntersectionObserver !== 'function') return;
    // Without a root of its own, a page in a frame would be measured against the outermost viewport.
    this.observer = new IntersectionObserver(() => this.recompute(), { root: document, rootMargin, threshold: 0 });
    for (const { target } of this.entries) this.observer.observe(target);
    window.addEventListener('hashchange', this.fromHash);
    this.fromHash();
  }

  private recompute(): void {
    const line = window.innerHeight * readingLine;
    // A heading in a closed tab has no box.
    const isPassed = ({ target }: Entry) =>
      target.getClientRects().length > 0 && target.getBoundingClientRect().top <= line;
    this.mark(this.entries.findLast(isPassed)?.link);
  }

  /** A jump near the end of the page brings no heading to the line. */
  private readonly fromHash = (): void => {
    const entry = this.entries.find(({ target }) => isLinkedTo(target));
    if (entry) this.mark(entry.link);
  };

  private mark(link: Element | undefined): void {
    if (link === this.marked) return;
    this.marked?.removeAttribute('aria-current');
    link?.setAttribute('aria-current', 'true');
    this.marked = link;
  }
}
