/*
 * Adds buttons that enlarge a drawn diagram or copy it as SVG or PNG. A press asks `visible` which
 * drawing is displayed at that moment, so a change of theme needs no new wiring. The overlay holds
 * a clone, which leaves the drawing in its place, and the `overlay` field doubles as the sign that
 * one is open. Leaving the document closes it.
 */
import { fadeIn } from './motion';
import { button, exposeControls, part, ready, tellOverlay, UpgradingElement } from './runtime';
import { svgPicture, svgText } from './standaloneSvg';

const drawings = '.orvu-diagram-view > svg';

async function copySvg(svg: SVGSVGElement): Promise<void> {
  await navigator.clipboard.writeText(svgText(svg));
}

async function copyPng(svg: SVGSVGElement): Promise<void> {
  // Without `ClipboardItem` this is false, and nothing is written.
  const picture = typeof ClipboardItem === 'function' && (await svgPicture(svg));
  if (picture) await navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })]);
}

/** A toolbar for a drawn diagram. It never zooms or pans: that would steal the scrolling of the page around it. */
export class OrvuDiagram extends UpgradingElement {
  private tools: HTMLElement | null = null;
  private overlay: HTMLElement | null = null;

  disconnectedCallback(): void {
    this.closeOverlay();
    this.wired = false;
  }

  protected upgrade(): void {
    if (!this.querySelector(drawings)) return;
    // The toolbar is built once; after a move the same one is appended again.
    if (!this.tools) {
      this.tools = part('div', 'tools');
      this.tools.append(
        this.tool('fullscreen', 'Fullscreen', async (svg) => this.openOverlay(svg)),
        this.tool('copy-svg', 'Copy SVG', copySvg),
        this.tool('copy-png', 'Copy PNG', copyPng),
      );
    }
    this.append(this.tools);
    exposeControls(this);
    this.exposeDrawings();
    ready(this);
  }

  /** In a group each picture needs a name, and a wide one is scrolled by keys, too. An editor keeps the focus itself. */
  private exposeDrawings(): void {
    const isEdited = this.closest('[contenteditable="true"]') !== null;
    for (const svg of this.querySelectorAll(drawings)) {
      svg.setAttribute('aria-label', this.getAttribute('aria-label') ?? 'Diagram');
      if (!isEdited) svg.parentElement?.setAttribute('tabindex', '0');
    }
  }

  /** A copy that can't be made ends silently. */
  private tool(role: string, label: string, action: (svg: SVGSVGElement) => Promise<void>): HTMLElement {
    return button(role, label, () => {
      const svg = this.visible();
      if (svg) action(svg).catch(() => {});
    });
  }

  /** The drawing for the reader's theme. */
  private visible(): SVGSVGElement | undefined {
    // Looks at the display of the view itself, so a drawing hidden by one of its outer ancestors
    // would still be found.
    return [...this.querySelectorAll<SVGSVGElement>(drawings)].find(
      ({ parentElement: view }) => view && getComputedStyle(view).display !== 'none',
    );
  }

  private openOverlay(svg: SVGSVGElement): void {
    if (this.overlay) return;
    const overlay = part('div', 'diagram-overlay', {
      role: 'dialog',
      'aria-modal': 'true',
      'aria-label': this.getAttribute('aria-label') || 'Diagram',
      tabindex: '-1',
    });
    this.overlay = overlay;
    overlay.append(svg.cloneNode(true));
    overlay.addEventListener('click', () => this.closeOverlay());
    // Has to be the same function that `closeOverlay` removes, hence a field.
    document.addEventListener('keydown', this.overlayKey);
    document.body.append(overlay);
    // Focus works only once the overlay is in the document, and its tabindex of -1 lets a script
    // focus it.
    overlay.focus();
    fadeIn(overlay, '--orvu-dur-3');
    tellOverlay();
  }

  private readonly overlayKey = ({ key }: KeyboardEvent): void => {
    if (key === 'Escape') this.closeOverlay();
  };

  private closeOverlay(): void {
    document.removeEventListener('keydown', this.overlayKey);
    // Closing twice is harmless: the second call returns before `tellOverlay`, which hears only of
    // an overlay that was really open.
    if (!this.overlay) return;
    this.overlay.remove();
    this.overlay = null;
    tellOverlay();
  }
}
