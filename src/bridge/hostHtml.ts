import { type CleanHtml, cleanHtml } from '../shared/html/cleanHtml';
import { linkWebPictures } from '../shared/html/webPictures';
import { fileUrl } from './fileUrl';

/**
 * What the host rendered from a note, ready for the page: pictures of the vault load, and nothing in it runs. Other
 * people write notes, so HTML of the host gets into the page no other way.
 */
export function hostHtml(html: string): CleanHtml {
  return cleanHtml(rewriteAssetLinks(linkWebPictures(html)));
}

const tag = /<[a-z](?:[^>"']|"[^"]*"|'[^']*')*>/gi;
const assetLink = /(?<=\s(?:src|href)=")orvu:\/\/asset\/([^"]*)/g;

/** Gives files of the vault, which the host names by path, the addresses that they are served under. */
export function rewriteAssetLinks(html: string): string {
  return html.replace(tag, (markup) => markup.replace(assetLink, addressOfAsset));
}

function addressOfAsset(link: string, encodedPath: string): string {
  try {
    return fileUrl(decodeURIComponent(encodedPath.replaceAll('&amp;', '&')));
  } catch {
    // A stray "%": nobody can say which file it means.
    return link;
  }
}
