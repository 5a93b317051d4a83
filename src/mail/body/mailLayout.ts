/** Below this, text is too small to read: what is still too wide then scrolls sideways. */
const smallestZoom = 0.8;

/** Pixels between two pictures that still belong together. */
const sliceGap = 2;

/** What lets lines break that may not, by what they have. */
const wrapped: Readonly<Record<string, string>> = { nowrap: 'normal', pre: 'pre-wrap' };

/** Longer ones, such as addresses of pages, may break anywhere; any other stays whole and keeps its column that wide. */
const longWord = /\S{30}/;

type Styles = Readonly<Record<string, string>>;

/** A length in pixels, as an attribute or a style has it. */
function pixels(length: string | null): number | null {
  const [, digits] = /^\s*(\d+(?:\.\d+)?)(?:px)?\s*$/.exec(length ?? '') ?? [];
  return digits === undefined ? null : Number(digits);
}

/** The proportions that a picture was given, which a spacer of one pixel doesn't have by itself. */
function givenRatio(image: HTMLImageElement): string | null {
  const width = pixels(image.style.width) ?? pixels(image.getAttribute('width'));
  const height = pixels(image.style.height) ?? pixels(image.getAttribute('height'));
  return width && height ? `${width} / ${height}` : null;
}

/** Pictures that stand side by side without a gap: one that was cut into pieces. */
function slicedRows(images: readonly HTMLImageElement[]): readonly (readonly HTMLImageElement[])[] {
  const rows: HTMLImageElement[][] = [];
  let end: DOMRect | undefined;
  for (const image of images) {
    const box = image.getBoundingClientRect();
    const goesOn = end && Math.abs(box.top - end.top) <= sliceGap && Math.abs(box.left - end.right) <= sliceGap;
    if (goesOn) rows.at(-1)?.push(image);
    else rows.push([image]);
    end = box;
  }
  return rows.filter(({ length }) => length > 1);
}

/**
 * Lays out a mail for the width of its frame, each time from the mail as it came. Fixed widths give way, so that the text
 * breaks anew and keeps its size; scaling alone would halve it. A mail that fits is left as it is.
 */
export class MailLayout {
  readonly #root: HTMLElement;
  readonly #body: HTMLElement;
  /** The `style` attributes that elements came with. */
  readonly #original = new Map<HTMLElement, string | null>();

  constructor({ documentElement, body }: Document) {
    this.#root = documentElement;
    this.#body = body;
  }

  /**
   * Fits the mail and answers how high it is. Measured in a frame without height, since a document is never lower than
   * its window, and one that is styled as "100vh" would grow with its frame for ever.
   */
  fit(frame: HTMLIFrameElement): number {
    const { height } = frame.style;
    // The margin holds the frame's place, or whatever scrolls around it would jump.
    frame.style.marginBottom = `${frame.offsetHeight}px`;
    frame.style.height = '0';
    this.#restore();
    if (this.#root.clientWidth > 0) this.#narrow();
    const measured = this.#root.scrollHeight;
    frame.style.height = height;
    frame.style.marginBottom = '';
    return measured;
  }

  #restore(): void {
    for (const [element, style] of this.#original) {
      if (style === null) element.removeAttribute('style');
      else element.setAttribute('style', style);
    }
    this.#original.clear();
  }

  #force(element: HTMLElement, styles: Styles): void {
    if (!this.#original.has(element)) this.#original.set(element, element.getAttribute('style'));
    for (const [property, value] of Object.entries(styles)) element.style.setProperty(property, value, 'important');
  }

  #narrow(): void {
    const body = this.#body;
    const images = [...body.querySelectorAll('img')];
    for (const image of images) {
      const ratio = givenRatio(image);
      if (ratio) this.#force(image, { height: 'auto', 'aspect-ratio': ratio });
    }
    const blocks = [...body.querySelectorAll<HTMLElement>(':not(img, svg, svg *, br)')];
    this.#unroll(blocks);

    const availableWidth = body.clientWidth;
    const wide = blocks.filter(({ offsetWidth, scrollWidth }) => Math.max(offsetWidth, scrollWidth) > availableWidth);
    if (wide.length === 0 && !this.#isTooWide()) return;
    const slices = slicedRows(images).map((row) => row.map((image) => ({ image, width: image.offsetWidth })));
    this.#force(body, { padding: '0', 'min-width': '0', zoom: '1' });
    for (const element of wide) {
      const isTable = element.localName === 'table';
      this.#force(element, {
        width: isTable ? '100%' : 'auto',
        'min-width': '0',
        'max-width': '100%',
        'box-sizing': 'border-box',
      });
      const wrapping = wrapped[getComputedStyle(element).whiteSpace];
      if (wrapping) this.#force(element, { 'white-space': wrapping });
    }
    for (const row of slices) {
      const share = availableWidth / row.reduce((sum, { width }) => sum + width, 0);
      if (share >= 1) continue;
      for (const { image, width } of row) this.#force(image, { width: `${width * share}px`, 'max-width': 'none' });
    }
    if (this.#isTooWide()) this.#breakLongWords();
    if (!this.#isTooWide()) return;
    this.#force(body, { zoom: String(Math.max(smallestZoom, availableWidth / this.#root.scrollWidth)) });
  }

  #isTooWide(): boolean {
    return this.#root.scrollWidth > this.#root.clientWidth;
  }

  #breakLongWords(): void {
    const walker = this.#body.ownerDocument.createTreeWalker(this.#body, NodeFilter.SHOW_TEXT);
    for (let text = walker.nextNode(); text; text = walker.nextNode()) {
      const { parentElement } = text;
      if (parentElement && longWord.test(text.nodeValue ?? '')) {
        this.#force(parentElement, { 'overflow-wrap': 'anywhere' });
      }
    }
  }

  /** What scrolls within itself is shown whole. */
  #unroll(blocks: readonly HTMLElement[]): void {
    const cut = blocks.filter(
      (element) =>
        element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY),
    );
    for (const element of cut) this.#force(element, { height: 'auto', 'max-height': 'none' });
  }
}
