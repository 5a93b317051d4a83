import type { IncomingMessage, ServerResponse } from 'node:http';
import { checkedFilePath } from '../core/vaultPath';
import type { FolderFiles } from './folderFiles';
import { originsOf } from './ownPages';
import { sendFile } from './sendFile';
import { vaultRoot } from './vaultRoot';

const appFolder = /^\.orvu\//i;
/** What pages show of the app's own folder. Settings and trash stay with the host. */
const shownOfIt = /^\.orvu\/(icons|covers|thumbs|cache)\//;

/**
 * Files of the vault for pages that show them. Vault pages run their own scripts at this origin, which therefore offers
 * nothing else: neither the host nor a page of ours.
 */
export function sendAsset(
  files: FolderFiles,
  pagePort: number,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
): void {
  const { origin } = request.headers;
  if (origin && originsOf(pagePort).includes(origin)) response.setHeader('Access-Control-Allow-Origin', origin);
  response.setHeader('Vary', 'Origin');
  const path = shownPath(url);
  const place = path && files.placeOf(path);
  if (place) sendFile(request, response, place);
  else response.writeHead(404).end();
}

function shownPath({ pathname }: URL): string | null {
  const absolute = decodeURIComponent(pathname);
  if (!absolute.startsWith(`${vaultRoot}/`)) return null;
  const path = checkedFilePath(absolute.slice(vaultRoot.length + 1));
  return appFolder.test(path) && !shownOfIt.test(path) ? null : path;
}
