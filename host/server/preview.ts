import { createHash, randomUUID } from 'node:crypto';
import { realpathSync, statSync } from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { errorText } from '../../src/shared/errorText';
import { createHost } from '../core/createHost';
import { sendAsset } from './assetRoute';
import { bundleFile } from './builtFiles';
import { folderFiles } from './folderFiles';
import { sendJson } from './hostRoutes';
import { OpenPages } from './openPages';
import { type OpenPort, openPort } from './openPort';
import { hasLocalHostHeader, isSameOrigin, originAtPort } from './originChecks';
import { answerPage } from './pageRoute';
import { assetKey, hasKeyCookie, keyCookie, pathBehind } from './previewKey';
import { openPushSocket } from './pushSocket';

export interface PreviewOptions {
  /** The vault. */
  readonly folder: string;
  /** The project with its built files. */
  readonly project: string;
  readonly port: number;
  /** How many ports to try, from `port` on. */
  readonly tries: number;
  /** Opens it: without this key nobody gets an answer. */
  readonly key: string;
}

export interface Preview extends OpenPort {
  /** With the key, and "/" at the end. */
  readonly address: string;
  /** Leads there once. It may stand among a program's arguments, which everybody on this machine can read. */
  readonly addressForOnce: string;
}

/** Serves the page over a real folder, to browsers of this machine. Null when no port is free. */
export async function openPreview({ folder, project, port, tries, key }: PreviewOptions): Promise<Preview | null> {
  const files = folderFiles(folder);
  const sha256 = (bytes: string | Uint8Array) => createHash('sha256').update(bytes).digest('hex');
  const host = createHost(files, {
    sha256,
    bundleFile: (path) => bundleFile(project, path),
  });
  // Nobody who only knows the path can make a token.
  const { ino, birthtimeMs } = statSync(folder);
  const pages = new OpenPages(host, sha256(`${realpathSync(folder)} ${ino} ${birthtimeMs}`));
  const connection = host.connect(null, () => {});
  const ports = { page: 0, assets: 0 };
  const onceOnly = `/${randomUUID()}/`;
  const unused = new Set([onceOnly]);

  const newAssetServer = () =>
    newServer((request, response, url) =>
      sendAsset({ files, connection, project, pagePort: ports.page, key }, request, response, url),
    );
  const newPageServer = () =>
    newServer((request, response, url) => {
      const path = pathBehind(key, url.pathname);
      if (unused.delete(url.pathname)) {
        response.writeHead(302, { Location: `/${key}/` }).end();
        return undefined;
      }
      if (path !== null) {
        url.pathname = path;
        response.setHeader('Set-Cookie', `${keyCookie(key, ports.page)}; Path=/; HttpOnly; SameSite=Strict`);
      } else if (!hasKeyCookie(request, key, ports.page)) {
        response.writeHead(403, { 'Content-Type': 'text/plain' }).end(noKey);
        return undefined;
      } else if (oldAddress.test(url.pathname)) {
        response.writeHead(302, { Location: `/${url.search}` }).end();
        return undefined;
      }
      const assetOrigin = `${originAtPort(request, ports.assets)}/${assetKey(key)}`;
      return answerPage(project, { request, response, url, pages, assetOrigin });
    }).on('upgrade', (request, socket) => {
      if (hasKeyCookie(request, key, ports.page)) sendPushes(pages, request, socket);
      else refuse(socket);
    });

  const assets = await openPort(newAssetServer, port + 1, tries + 100);
  const page = await openPort(newPageServer, port, tries);
  const close = () => {
    page?.close();
    assets?.close();
    pages.close();
    connection.close();
    files.close();
  };
  if (page && assets) {
    ports.page = page.port;
    ports.assets = assets.port;
    const origin = `http://localhost:${page.port}`;
    return { port: page.port, address: `${origin}/${key}/`, addressForOnce: origin + onceOnly, close };
  }
  close();
  return null;
}

/** With a key that no longer counts, as a browser may remember it. */
const oldAddress = /^\/[\da-f-]{32,36}\/$/;

const noKey = 'The address of the preview holds a key. Open it as it stands in the terminal.';

type Answer = (request: IncomingMessage, response: ServerResponse, url: URL) => void | Promise<void>;

/** Refuses what isn't meant for this machine, and turns a failure into an answer. */
function newServer(answer: Answer): Server {
  return createServer({ keepAliveTimeout: 600_000 }, async (request, response) => {
    try {
      const url = addressOf(request);
      if (url && hasLocalHostHeader(request)) await answer(request, response, url);
      else response.writeHead(403).end();
    } catch (error) {
      if (response.headersSent) response.end();
      else sendJson(response, 400, JSON.stringify({ err: errorText(error) }));
    }
  });
}

/** `/host/pushes?token=…&seen=…`: the messages of a page, beginning behind the one that it saw last. */
function sendPushes(pages: OpenPages, request: IncomingMessage, socket: Duplex): void {
  socket.on('error', () => socket.destroy());
  const { pathname, searchParams } = addressOf(request) ?? {};
  const token = searchParams?.get('token') ?? '';
  const isWelcome = hasLocalHostHeader(request) && isSameOrigin(request) && pages.isOurs(token);
  if (pathname !== '/host/pushes' || !isWelcome) refuse(socket);
  else pages.listen(token, Number(searchParams?.get('seen')), (onClose) => openPushSocket(request, socket, onClose));
}

function refuse(socket: Duplex): void {
  socket.end('HTTP/1.1 403 Forbidden\r\n\r\n');
}

/** Null for what no browser would write into its address bar, but any page may send. */
function addressOf({ url = '' }: IncomingMessage): URL | null {
  return URL.canParse(url, 'http://localhost') ? new URL(url, 'http://localhost') : null;
}
