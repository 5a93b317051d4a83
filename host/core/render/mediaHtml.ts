import { parseImageCaption } from '../../../src/editor/dialect/imageSize';
import { baseName, splitExtension } from '../../../src/shared/pathParts';
import { escapeHtml } from '../escapeHtml';
import { attributeText } from './markdownEscapes';

/** What stands below or in place of a picture. Both are HTML that fits into an attribute. */
export interface Caption {
  readonly caption: string;
  readonly title: string;
}

const extensions = {
  img: 'png jpg jpeg webp avif gif bmp svg ico',
  audio: 'mp3 wav ogg oga m4a aac flac',
  video: 'mp4 webm mov m4v mkv',
};
const elements: ReadonlyMap<string, string> = new Map(
  Object.entries(extensions).flatMap(([element, names]) => names.split(' ').map((name) => [`.${name}`, element])),
);

/** How HTML of the host names a file of the vault; the page knows where that is served. */
export function assetAddress(path: string): string {
  return `orvu://asset/${path.split('/').map(encodeURIComponent).join('/')}`;
}

/** Whether a file is a picture, a sound or a film. */
export function isMedia(path: string): boolean {
  return elementOf(path) !== undefined;
}

/** The element of a picture, a sound or a film; null for any other file. */
export function mediaHtml(path: string, words: Caption): string | null {
  const element = elementOf(path);
  if (!element) return null;
  const address = assetAddress(path);
  if (element === 'img') return pictureHtml(address, words);
  const attributes = `controls preload="metadata" aria-label="${escapeHtml(baseName(path))}"`;
  return `<${element} class="orvu-asset" src="${address}" ${attributes}></${element}>`;
}

/** A picture from the web, or one that stands in the note itself. Null for what may not be loaded. */
export function webPictureHtml(address: string, words: Caption): string | null {
  return /^(?:https?:|data:image\/)/i.test(address) ? pictureHtml(attributeText(address), words) : null;
}

/** The caption may be a size: "320", "320x200". */
function pictureHtml(address: string, { caption, title }: Caption): string {
  const { words, size } = parseImageCaption(caption);
  const attributes = [`alt="${words}"`];
  if (title) attributes.push(`title="${title}"`);
  if (size) attributes.push(`width="${size.w}"`);
  // Both together count more than the picture's own proportions, also where the text is narrower than the picture.
  if (size?.h) attributes.push(`height="${size.h}" style="--ratio: ${size.w / size.h}"`);
  return `<img class="orvu-asset" src="${address}" ${attributes.join(' ')}>`;
}

function elementOf(path: string): string | undefined {
  return elements.get(splitExtension(baseName(path)).extension.toLowerCase());
}
