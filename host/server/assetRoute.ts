import type { IncomingMessage, ServerResponse } from 'node:http';
import { relative, sep } from 'node:path';
import type { Connection } from '../core/host';
import { checkedFilePath } from '../core/vaultPath';
import { builtFile } from './builtFiles';
import type { FolderFiles } from './folderFiles';
import { mailPartAddress, sendMailPart } from './mailPartRoute';
import { originsOf } from './originChecks';
import { sendFile } from './sendFile';
import { vaultRoot } from './vaultRoot';

/** What pages show of the app's own folder. Settings and trash stay with the host. */
const appPictures = /^\.orvu\/(icons|covers|thumbs|cache)\//;
const hiddenName = /(^|\/)\./;
/** What a published site has in `_assets/`, so that vault pages can use the components here too. */
const designFile = /^\/_assets\/(design-components\.(js|css)|tokens\.css|fonts\/[\w-]+\.woff2)$/;

interface AssetContext {
  readonly files: FolderFiles;
  /** Is asked for the pictures in mails. */
  readonly connection: Connection;
  /** The project with its built files. */
  readonly project: string;
  readonly pagePort: number;
}

/**
 * Files of the vault for pages that show them. Vault pages run their own scripts at this origin, which therefore offers
 * nothing else but the design files and pictures in mails: neither the host nor a page of ours.
 */
export function sendAsset(
  { files, connection, project, pagePort }: AssetContext,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
): void {
  const { origin } = request.headers;
  if (!isWelcome(request)) {
    response.writeHead(403).end();
    return;
  }
  if (origin && originsOf(pagePort).includes(origin)) response.setHeader('Access-Control-Allow-Origin', origin);
  response.setHeader('Vary', 'Origin');
  if (mailPartAddress.test(url.pathname)) {
    sendMailPart(connection, response, url.pathname);
    return;
  }
  const place = designFile.test(url.pathname)
    ? builtFile(project, url.pathname.replace('/_assets/', ''))
    : shownPlace(files, url);
  if (place) sendFile(request, response, place);
  else response.writeHead(404).end();
}

/**
 * Other sites could learn what the vault holds from pictures and scripts that load, without reading a byte. And a vault
 * page that stays as a service worker would act for all others, even once its file is deleted.
 */
function isWelcome({ headers }: IncomingMessage): boolean {
  return headers['sec-fetch-site'] !== 'cross-site' && headers['service-worker'] === undefined;
}

/** Both the name that was asked for and the file's own must be shown: links and some disks have other names for it. */
function shownPlace(files: FolderFiles, { pathname }: URL): string | null {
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
