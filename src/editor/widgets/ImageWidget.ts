import type { EditorView } from '@codemirror/view';
import { pdfPattern } from '../../bridge/fileKind';
import { BoundedCache } from '../../shared/boundedCache';
import { isWebPicture, webPictureLink } from '../../shared/html/webPictures';
import { baseName } from '../../shared/pathParts';
import { imageUrl } from '../../state/thumbnails';
import { parseImageCaption } from '../dialect/imageSize';
import { embedClass, widgetClass } from '../preview/previewClasses';
import { showMissing } from './EmbedNoticeWidget';
import { SourceWidget } from './SourceWidget';

interface Size {
  readonly width: number;
  readonly height: number;
}

/** Of pictures that were loaded before, so that the text stays where it is while they load again. */
const naturalSizes = new BoundedCache<string, Size>(1000);

/** Stands in for a picture in a line of its own until that has come: most cameras take such ones. */
const usualSize: Size = { width: 1200, height: 900 };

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

  /** Its address without the version: a picture that was changed mostly has its old size. */
  private get place(): string {
    return this.src.replace(/\?v=\d+$/, '');
  }

  toDOM(view: EditorView): HTMLElement {
    const box = document.createElement(this.block ? 'div' : 'span');
    // A file of the vault is served under an address too, but has a name of its own.
    if (this.src === this.name && isWebPicture(this.src)) {
      box.className = `${embedClass.embed} ${embedClass.missing}`;
      box.append(webPictureLink(this.src, this.alt));
      return box;
    }
    box.className = this.block ? `${widgetClass.img} is-block` : widgetClass.img;
    const image = document.createElement('img');
    image.className = embedClass.asset;
    image.alt = this.alt;
    image.decoding = 'async';
    this.reservePlace(image, naturalSizes.get(this.place) ?? (this.block ? usualSize : undefined));
    image.onload = () => {
      const { naturalWidth: width, naturalHeight: height } = image;
      const size = width > 0 && height > 0 ? { width, height } : undefined;
      if (size) naturalSizes.set(this.place, size);
      this.reservePlace(image, size);
      view.requestMeasure();
    };
    const failure = pdfPattern.test(this.name) ? 'no preview' : 'image not found';
    image.onerror = () => showMissing(box, failure, this.name, view);
    image.src = this.src;
    box.append(image);
    return box;
  }

  private reservePlace(image: HTMLImageElement, natural: Size | undefined): void {
    const width = this.width ?? natural?.width;
    const height = this.height ?? (width && natural && (width * natural.height) / natural.width);
    if (width) image.width = width;
    else image.removeAttribute('width');
    if (height) image.height = height;
    else image.removeAttribute('height');
    // A size that was asked for counts more than the picture's own proportions, also where the column is too narrow.
    const isAskedFor = this.width && this.height;
    if (width && height) image.style.setProperty('--ratio', `${isAskedFor ? '' : 'auto '}${width} / ${height}`);
    else image.style.removeProperty('--ratio');
  }
}

/** A picture of the vault. Its caption may hold a size. */
export function vaultPicture(path: string, caption: string, block: boolean): ImageWidget {
  const { words, size } = parseImageCaption(caption);
  return new ImageWidget(imageUrl(path), words, size?.w ?? null, size?.h ?? null, baseName(path), block);
}
