import type { IncomingMessage, ServerResponse } from 'node:http';
import { relative, sep } from 'node:path';
import { pageProof } from '../core/pageProof';
import { checkedFilePath } from '../core/vaultPath';
import { builtFile } from './builtFiles';
import type { FolderFiles } from './folderFiles';
import { isForFrame, sendFramedPage } from './framedPage';
import { mediaType } from './mediaTypes';
import { type PreviewKeys, pathBehind } from './previewKeys';
import { sendFile } from './sendFile';
import { vaultRoot } from './vaultRoot';

/** What pages show of the app's own folder. Settings and trash stay with the host. */
const appPictures = /^\.orvu\/(icons|covers|thumbs|cache)\//;
const hiddenName = /(^|\/)\./;
/** What a published site has in `_assets/`, so that vault pages can use the components here too. */
const designFile = /^\/_assets\/(design-components\.(js|css)|tokens\.css|fonts\/[\w-]+\.woff2)$/;

/** What can run scripts, opened in a frame or a tab. */
const pageTypes = /html|xml/;
/** What pages of the vault are made of. Notes, tables and documents are no part of them. */
const partTypes = /html|xml|css|javascript|wasm|^(image|audio|video|font)\//;
/** What of that they fetch for themselves. All else they may show, but not read. */
const readTypes = /javascript|^font\//;
/** An origin of its own, in a frame and in a tab. */
const sandbox = 'sandbox allow-scripts allow-forms allow-popups';
const searchIndex = /[\\/]search\.json$/i;

interface AssetContext {
  readonly files: FolderFiles;
  /** The project with its built files. */
  readonly project: string;
  readonly keys: PreviewKeys;
  /** The origin of the app, and what our pages put before the path of a file. */
  readonly app: string;
  readonly assetOrigin: string;
}

/**
 * Files of the vault, for our pages and for its own. The vault's run their scripts here, each in an origin of its own: they
 * reach neither the host, nor a page of ours, nor a note.
 */
export function sendAsset(context: AssetContext, request: IncomingMessage, response: ServerResponse, url: URL): void {
  const { files, project, keys, app, assetOrigin } = context;
  const { origin, 'sec-fetch-dest': destination, 'service-worker': worker } = request.headers;
  if (designFile.test(url.pathname)) {
    response.setHeader('Access-Control-Allow-Origin', '*');
    sendFile(request, response, builtFile(project, url.pathname.replace('/_assets/', '')) ?? '');
    return;
  }
  const isOurs = pathBehind(keys.files, url.pathname) !== null;
  const address = pathBehind(isOurs ? keys.files : keys.pages, url.pathname);
  // A vault page that stays as a service worker would act for all others, even once its file is deleted.
  if (address === null || worker !== undefined) {
    response.writeHead(403).end();
    return;
  }
  const path = vaultPath(address);
  const place = path === null ? null : shownPlace(files, path);
  if (path === null || !place) {
    response.writeHead(404).end();
    return;
  }
  const type = mediaType(place);
  const isIndex = searchIndex.test(place);
  const isRead = origin === 'null' ? !isOurs && (isIndex || readTypes.test(type)) : origin === app;
  response.setHeader('Vary', 'Origin');
  if (origin && isRead) response.setHeader('Access-Control-Allow-Origin', origin);
  if (pageTypes.test(type)) response.setHeader('Content-Security-Policy', sandbox);

  if (isOurs && pageTypes.test(type) && destination !== 'image') {
    // It reads its own address, and gets one with the lesser key.
    response.writeHead(302, { Location: `/${keys.pages}${address}${url.search}` }).end();
  } else if (!isOurs && !isIndex && !partTypes.test(type)) {
    // A link leads from a page to a note. The app knows whether it may be seen.
    if (destination === 'document') response.writeHead(302, { Location: `${app}/?open=${encodeURIComponent(path)}` });
    else response.writeHead(204);
    response.end();
  } else if (type.startsWith('text/html') && isForFrame(request)) {
    sendFramedPage(response, files.read(path), { path, proof: pageProof(assetOrigin, path), app });
  } else sendFile(request, response, place);
}

/** The path in the vault that an address names. Null for what lies outside. */
function vaultPath(address: string): string | null {
  const absolute = decodeURIComponent(address);
  return absolute.startsWith(`${vaultRoot}/`) ? checkedFilePath(absolute.slice(vaultRoot.length + 1)) : null;
}

/** Both the name that was asked for and the file's own must be shown: links and some disks have other names for it. */
function shownPlace(files: FolderFiles, path: string): string | null {
  const root = files.placeOf('');
  const place = isShown(path) && files.placeOf(path);
  return root && place && isShown(relative(root, place).split(sep).join('/')) ? place : null;
}

/** Hidden files are for programs, and may hold their passwords. */
function isShown(path: string): boolean {
  return !hiddenName.test(path.replace(appPictures, ''));
}
