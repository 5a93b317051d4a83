import { createHash, randomUUID } from 'node:crypto';
import { realpathSync, statSync } from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { errorText } from '../../src/shared/errorText';
import { createHost } from '../core/createHost';
import { sendAsset } from './assetRoute';
import { bundleFile } from './builtFiles';
import { doorstep } from './doorstep';
import { folderFiles } from './folderFiles';
import { sendJson } from './hostRoutes';
import { OpenPages } from './openPages';
import { type OpenPort, openPort } from './openPort';
import { appOrigin, comesFrom, filesOrigin, isMeantFor } from './originChecks';
import { answerPage } from './pageRoute';
import { pathBehind, previewKeys } from './previewKeys';
import { openPushSocket } from './pushSocket';

export interface PreviewOptions {
  /** The vault. */
  readonly folder: string;
  /** The project with its built files. */
  readonly project: string;
  readonly port: number;
  /** How many ports to try, from `port` on. */
  readonly tries: number;
  /** What the keys are made of. Whoever knows it can open every preview of this person. */
  readonly secret: string;
}

export interface Preview extends OpenPort {
  /** With the key, and "/" at the end. */
  readonly address: string;
  /** Leads there once. It may stand among a program's arguments, which everybody on this machine can read. */
  readonly addressForOnce: string;
}

/** Serves the page over a real folder, to browsers of this machine. Null when no port is free. */
export async function openPreview({ folder, project, port, tries, secret }: PreviewOptions): Promise<Preview | null> {
  const files = folderFiles(folder);
  const sha256 = (bytes: string | Uint8Array) => createHash('sha256').update(bytes).digest('hex');
  const host = createHost(files, {
    sha256,
    bundleFile: (path) => bundleFile(project, path),
  });
  const { ino, birthtimeMs } = statSync(folder);
  const pages = new OpenPages(host, sha256(`${realpathSync(folder)} ${ino} ${birthtimeMs}`));
  const ports = { app: 0, files: 0 };
  /** Where everything is, once both ports are open. */
  const addresses = () => {
    const keys = previewKeys(secret, ports.app);
    const app = appOrigin(ports.app);
    const assetOrigin = `${filesOrigin(ports.files)}/${keys.files}`;
    return { keys, app, bundleOrigin: `${app}/${keys.app}`, assetOrigin };
  };
  const onceOnly = `/${randomUUID()}/`;
  const unused = new Set([onceOnly]);

  const newFileServer = () =>
    newServer(
      () => filesOrigin(ports.files),
      (request, response, url) => sendAsset({ files, project, ...addresses() }, request, response, url),
    );
  const newAppServer = () =>
    newServer(
      () => appOrigin(ports.app),
      (request, response, url) => {
        const { keys, bundleOrigin, assetOrigin } = addresses();
        const path = pathBehind(keys.app, url.pathname);
        if (path !== null) {
          url.pathname = path;
          return answerPage(project, { request, response, url, pages, bundleOrigin, assetOrigin });
        }
        if (unused.delete(url.pathname)) response.writeHead(302, { Location: `${bundleOrigin}/` }).end();
        else response.writeHead(403, { 'Content-Type': 'text/html; charset=utf-8' }).end(doorstep);
        return undefined;
      },
    ).on('upgrade', (request, socket) => {
      const url = addressOf(request);
      const { keys, app } = addresses();
      const isWelcome = isMeantFor(app, request) && comesFrom(app, request);
      const isForPushes = url !== null && pathBehind(keys.app, url.pathname) === '/host/pushes';
      if (isWelcome && isForPushes) sendPushes(pages, url.searchParams, request, socket);
      else refuse(socket);
    });

  const fileServer = await openPort(newFileServer, port + 1, tries + 100);
  const appServer = await openPort(newAppServer, port, tries);
  const close = () => {
    appServer?.close();
    fileServer?.close();
    pages.close();
    files.close();
  };
  if (appServer && fileServer) {
    ports.app = appServer.port;
    ports.files = fileServer.port;
    const { app, bundleOrigin } = addresses();
    return { port: appServer.port, address: `${bundleOrigin}/`, addressForOnce: app + onceOnly, close };
  }
  close();
  return null;
}

type Answer = (request: IncomingMessage, response: ServerResponse, url: URL) => void | Promise<void>;

/** Answers at one origin, to which all who name it otherwise are sent, and turns a failure into an answer. */
function newServer(origin: () => string, answer: Answer): Server {
  return createServer({ keepAliveTimeout: 600_000 }, async (request, response) => {
    try {
      const url = addressOf(request);
      if (!url) response.writeHead(403).end();
      else if (isMeantFor(origin(), request)) await answer(request, response, url);
      else response.writeHead(302, { Location: origin() + url.pathname + url.search }).end();
    } catch (error) {
      if (response.headersSent) response.end();
      else sendJson(response, 400, JSON.stringify({ err: errorText(error) }));
    }
  });
}

/** `?token=…&seen=…`: the messages of a page, beginning behind the one that it saw last. */
function sendPushes(pages: OpenPages, asked: URLSearchParams, request: IncomingMessage, socket: Duplex): void {
  socket.on('error', () => socket.destroy());
  const token = asked.get('token') ?? '';
  if (pages.isOurs(token))
    pages.listen(token, Number(asked.get('seen')), (onClose) => openPushSocket(request, socket, onClose));
  else refuse(socket);
}

function refuse(socket: Duplex): void {
  socket.end('HTTP/1.1 403 Forbidden\r\n\r\n');
}

/** Null for what no browser would write into its address bar, but any page may send. */
function addressOf({ url = '' }: IncomingMessage): URL | null {
  return URL.canParse(url, 'http://localhost') ? new URL(url, 'http://localhost') : null;
}
