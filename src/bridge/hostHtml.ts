import { type CleanHtml, cleanHtml } from '../shared/html/cleanHtml';
import { linkWebPictures } from '../shared/html/webPictures';
import { dirName, pathFromFolder } from '../shared/pathParts';
import { withFallback } from '../shared/withFallback';
import { fileUrl } from './fileUrl';

/**
 * What the host rendered from a note, ready for the page: pictures of the vault load, and nothing in it runs. Other
 * people write notes, so HTML of the host gets into the page no other way. HTML that a note holds itself names files from the
 * note's folder on, as it does once it is published.
 */
export function hostHtml(html: string, notePath = ''): CleanHtml {
  const clean = cleanHtml(rewriteAssetLinks(linkWebPictures(html)));
  const addressOf = (link: string) => addressBeside(notePath, link);
  return clean.replace(tag, (markup) => markup.replace(relativeLink, addressOf)) as CleanHtml;
}

const tag = /<[a-z](?:[^>"']|"[^"]*"|'[^']*')*>/gi;
const assetLink = /(?<=\s(?:src|href)=")orvu:\/\/asset\/([^"]*)/g;
const relativeLink = /(?<=\s(?:src|poster)=")(?![a-z][a-z\d+.-]*:)[^"?#]+/gi;

/** Gives files of the vault, which the host names by path, the addresses that they are served under. */
export function rewriteAssetLinks(html: string): string {
  return html.replace(tag, (markup) => markup.replace(assetLink, addressOfAsset));
}

function addressOfAsset(link: string, encodedPath: string): string {
  const path = decodedPath(encodedPath);
  return path === null ? link : fileUrl(path);
}

function addressBeside(notePath: string, link: string): string {
  const name = decodedPath(link);
  const path = name && pathFromFolder(dirName(notePath), name);
  return path ? fileUrl(path) : link;
}

/** Null with a stray "%": nobody can say which file it means. */
function decodedPath(encoded: string): string | null {
  return withFallback(() => decodeURIComponent(encoded.replaceAll('&amp;', '&')), null);
}
