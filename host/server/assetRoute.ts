import type { IncomingMessage, ServerResponse } from 'node:http';
import { relative, sep } from 'node:path';
import type { Connection } from '../core/host';
import { checkedFilePath } from '../core/vaultPath';
import { builtFile } from './builtFiles';
import type { FolderFiles } from './folderFiles';
import { isForFrame, sendFramedPage } from './framedPage';
import { mailPartAddress, sendMailPart } from './mailPartRoute';
import { mediaType } from './mediaTypes';
import { originsOf } from './originChecks';
import { assetKey, hasKeyCookie, pathBehind } from './previewKey';
import { sandboxScripts } from './sandboxScripts';
import { sendFile } from './sendFile';
import { vaultRoot } from './vaultRoot';

/** What pages show of the app's own folder. Settings and trash stay with the host. */
const appPictures = /^\.orvu\/(icons|covers|thumbs|cache)\//;
const hiddenName = /(^|\/)\./;
/** What a published site has in `_assets/`, so that vault pages can use the components here too. */
const designFile = /^\/_assets\/(design-components\.(js|css)|tokens\.css|fonts\/[\w-]+\.woff2)$/;

/** What vault pages fetch for themselves. All else they may show, but not read. */
const readByPages = /\.(?:m?js|woff2?|ttf|otf)$|[\\/]search\.json$/i;

interface AssetContext {
  readonly files: FolderFiles;
  /** Is asked for the pictures in mails. */
  readonly connection: Connection;
  /** The project with its built files. */
  readonly project: string;
  readonly pagePort: number;
  readonly key: string;
}

/**
 * Files of the vault for pages that show them. Vault pages run their scripts here, each in an origin of its own: they reach
 * no other file, and neither the host nor a page of ours.
 */
export function sendAsset(
  { files, connection, project, pagePort, key }: AssetContext,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
): void {
  const { origin } = request.headers;
  // It comes from the page itself: vault pages have an origin of their own, to which no cookie of ours goes.
  const isOurs = hasKeyCookie(request, key, pagePort);
  const path = pathBehind(assetKey(key), url.pathname);
  response.setHeader('Vary', 'Origin');
  if (isOurs && mailPartAddress.test(url.pathname)) {
    sendMailPart(connection, response, url.pathname);
    return;
  }
  // A vault page that stays as a service worker would act for all others, even once its file is deleted.
  if ((path === null && !designFile.test(url.pathname)) || request.headers['service-worker'] !== undefined) {
    response.writeHead(403).end();
    return;
  }
  const place = path === null ? builtFile(project, url.pathname.replace('/_assets/', '')) : shownPlace(files, path);
  if (!place) {
    response.writeHead(404).end();
    return;
  }
  const mayRead = origin === 'null' ? readByPages.test(place) : originsOf(pagePort).includes(origin ?? '');
  if (origin && mayRead) response.setHeader('Access-Control-Allow-Origin', origin);
  sandboxScripts(response, mediaType(place));
  if (isForFrame(request) && mediaType(place).startsWith('text/html')) sendFramedPage(response, place);
  else sendFile(request, response, place);
}

/** Both the name that was asked for and the file's own must be shown: links and some disks have other names for it. */
function shownPlace(files: FolderFiles, pathname: string): string | null {
  const absolute = decodeURIComponent(pathname);
  if (!absolute.startsWith(`${vaultRoot}/`)) return null;
  const path = checkedFilePath(absolute.slice(vaultRoot.length + 1));
  const root = files.placeOf('');
  const place = isShown(path) && files.placeOf(path);
  return root && place && isShown(relative(root, place).split(sep).join('/')) ? place : null;
}

/** Hidden files are for programs, and may hold their passwords. */
function isShown(path: string): boolean {
  return !hiddenName.test(path.replace(appPictures, ''));
}
