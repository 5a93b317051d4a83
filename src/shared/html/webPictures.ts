import { linkedAddress, urlHost } from '../text/webAddress';
import { newElement } from './newElement';

/*
 * The page loads no pictures from the web: their servers would learn who reads a note, and when.
 */

/** Whether a picture with this address would come from the web. */
export function isWebPicture(address: string): boolean {
  return /^\s*(?:https?:|\/\/)/i.test(address);
}

/** What stands in the place of such a picture. */
export function webPictureLink(address: string, alt: string): HTMLElement {
  const href = linkedAddress(address.trim());
  const link = newElement('a', { className: 'orvu-link orvu-external', title: href, href }, alt || urlHost(href));
  return newElement('span', { className: 'orvu-embed-notice' }, 'picture on the web: ', link);
}

/** HTML with links in place of its pictures from the web. It has yet to be cleaned. */
export function linkWebPictures(html: string): string {
  if (!/<img/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(`<body>${html}`, 'text/html');
  const pictures = [...body.querySelectorAll('img')].filter((image) => isWebPicture(image.getAttribute('src') ?? ''));
  for (const image of pictures) {
    const link = webPictureLink(image.getAttribute('src') ?? '', image.alt);
    // A picture that is itself a link: the outer link counts.
    image.replaceWith(image.closest('a') ? (link.lastChild?.textContent ?? '') : link);
  }
  return pictures.length > 0 ? body.innerHTML : html;
}
