import type { EditorView } from '@codemirror/view';
import { BoundedCache } from '../../shared/boundedCache';
import { urlHost } from '../../shared/text/webAddress';
import { embedClass, widgetClass } from '../preview/previewClasses';
import { noticeSpan, showMissing } from './EmbedNoticeWidget';
import { SourceWidget } from './SourceWidget';

interface Size {
  readonly width: number;
  readonly height: number;
}

/** Of pictures that were loaded before, so that the text stays where it is while they load again. */
const naturalSizes = new BoundedCache<string, Size>(1000);

/** The page loads no pictures from the web: their servers would learn who reads a note, and when. */
function webPictureLink(address: string, alt: string): HTMLElement {
  const notice = noticeSpan('picture on the web', '');
  const link = document.createElement('a');
  link.className = 'orvu-link orvu-external';
  link.href = address;
  link.title = address;
  link.textContent = alt || urlHost(address);
  notice.append(link);
  return notice;
}

/** A picture of the vault or of the web. */
export class ImageWidget extends SourceWidget {
  constructor(
    private readonly src: string,
    private readonly alt: string,
    private readonly width: number | null,
    private readonly height: number | null,
    private readonly name: string,
    private readonly block: boolean,
  ) {
    super([src, alt, width, height, name, block]);
  }

  override get estimatedHeight(): number {
    return this.height ?? -1;
  }

  toDOM(view: EditorView): HTMLElement {
    const box = document.createElement(this.block ? 'div' : 'span');
    box.className = this.block ? `${widgetClass.img} is-block` : widgetClass.img;
    const image = document.createElement('img');
    image.className = embedClass.asset;
    image.alt = this.alt;
    image.decoding = 'async';
    this.reservePlace(image);
    image.onload = () => {
      const { naturalWidth: width, naturalHeight: height } = image;
      if (width > 0 && height > 0) naturalSizes.set(this.src, { width, height });
      view.requestMeasure();
    };
    image.onerror = () => {
      showMissing(box, 'image not found', this.name, view);
      if (/^https?:/i.test(this.src) && this.src === this.name) box.replaceChildren(webPictureLink(this.src, this.alt));
    };
    image.src = this.src;
    box.append(image);
    return box;
  }

  private reservePlace(image: HTMLImageElement): void {
    const natural = naturalSizes.get(this.src);
    const width = this.width ?? natural?.width;
    const height = this.height ?? (width && natural && (width * natural.height) / natural.width);
    if (width) image.width = width;
    if (height) image.height = height;
    // A size that was asked for counts more than the picture's own proportions, also where the column is too narrow.
    if (this.width && this.height) image.style.setProperty('--ratio', `${this.width / this.height}`);
  }
}
