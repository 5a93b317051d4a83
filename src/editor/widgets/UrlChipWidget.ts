import type { EditorView } from '@codemirror/view';
import { isLinkAddress } from '../../shared/html/cleanAddress';
import { newElement } from '../../shared/html/newElement';
import { urlHost } from '../../shared/text/webAddress';
import { type LinkPreviewInfo, linkPreviewOf, requestLinkPreview } from '../../state/linkPreviews';
import { widgetClass } from '../preview/previewClasses';
import { SourceWidget } from './SourceWidget';

/** Milliseconds until a link counts as being read: nothing is asked about those that only scroll past. */
const restDelay = 500;

/** Pixels by which a line may grow without having wrapped. */
const lessThanLine = 8;

/**
 * A web address by the name of its page, in a line or as a card of its own. It shows what was known of the page when the
 * widget was made, and only a widget that knows more takes its place.
 */
export class UrlChipWidget extends SourceWidget {
  constructor(
    private readonly url: string,
    private readonly card: boolean,
    private readonly preview: LinkPreviewInfo | null = linkPreviewOf(url),
  ) {
    super([url, card, preview]);
  }

  toDOM(): HTMLElement {
    const link = document.createElement('a');
    setTimeout(() => link.isConnected && requestLinkPreview(this.url), restDelay);
    link.className = `orvu-link orvu-external ${this.card ? widgetClass.chipCard : widgetClass.chip}`;
    if (isLinkAddress(this.url)) link.href = this.url;
    link.title = this.url;
    link.append(...this.parts());
    return link;
  }

  /** The name of a page that arrives while its link is being read never moves the lines below: the address stays, then. */
  override updateDOM(link: HTMLElement, _view: EditorView, { url, card }: this): boolean {
    if (card || this.card || url !== this.url) return false;
    const line = link.parentElement ?? link;
    const height = line.offsetHeight;
    const shown = [...link.childNodes];
    link.replaceChildren(...this.parts());
    if (Math.abs(line.offsetHeight - height) > lessThanLine) link.replaceChildren(...shown);
    return true;
  }

  private parts(): HTMLElement[] {
    const { url, preview } = this;
    const host = urlHost(url);
    const title = preview?.title;
    const parts = [iconOf(preview?.iconUrl ?? null), textSpan(widgetClass.chipLabel, title || host)];
    if (title) parts.push(textSpan(widgetClass.chipHost, host));
    if (!this.card) return parts;
    parts.push(textSpan(widgetClass.chipBody, preview?.description || url));
    if (preview?.cardUrl) parts.push(picture(widgetClass.chipImage, preview.cardUrl, (image) => image.remove()));
    return parts;
  }
}

function iconOf(src: string | null): HTMLElement {
  return src ? picture(widgetClass.chipIcon, src, (icon) => icon.replaceWith(glyph())) : glyph();
}

/** Drawn by the style sheet. */
function glyph(): HTMLElement {
  return textSpan(`${widgetClass.chipIcon} is-glyph`, '');
}

function picture(className: string, src: string, onMissing: (image: HTMLImageElement) => void): HTMLImageElement {
  const image = newElement('img', { className, alt: '', decoding: 'async' });
  image.onerror = () => onMissing(image);
  image.src = src;
  return image;
}

function textSpan(className: string, textContent: string): HTMLSpanElement {
  return newElement('span', { className, dir: 'auto', textContent });
}
