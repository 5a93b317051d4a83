import { createHash } from 'node:crypto';
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { createHost } from '../core/createHost';
import { failureText } from '../core/failures';
import { sendAsset } from './assetRoad';
import { bundleFile } from './builtFiles';
import { folderFiles } from './folderFiles';
import { sendJson } from './hostRoads';
import { OpenPages } from './openPages';
import { type OpenPort, openPort } from './openPort';
import { isMeantForUs } from './ownPages';
import { answerPage } from './pageRoad';

export interface PreviewOptions {
  /** The vault. */
  readonly folder: string;
  /** The project with its built files. */
  readonly project: string;
  readonly port: number;
  /** How many ports to try, from `port` on. */
  readonly tries: number;
}

/** Serves the page over a real folder, to browsers of this machine. Null when no port is free. */
export async function openPreview({ folder, project, port, tries }: PreviewOptions): Promise<OpenPort | null> {
  const files = folderFiles(folder);
  const host = createHost(files, {
    sha256: (bytes) => createHash('sha256').update(bytes).digest('hex'),
    bundleFile: (path) => bundleFile(project, path),
  });
  const pages = new OpenPages(host);
  const ports = { page: 0, assets: 0 };

  const assets = await openPort(
    answering((request, response, url) => sendAsset(files, ports.page, request, response, url)),
    port + 1,
    tries + 100,
  );
  const page = await openPort(
    answering((request, response, url) =>
      answerPage(project, { request, response, url, pages, assetPort: ports.assets }),
    ),
    port,
    tries,
  );
  const close = () => {
    page?.close();
    assets?.close();
    files.close();
  };
  if (page && assets) {
    ports.page = page.port;
    ports.assets = assets.port;
    return { port: page.port, close };
  }
  close();
  return null;
}

/** Refuses what isn't meant for this machine, and turns a failure into an answer. */
function answering(
  answer: (request: IncomingMessage, response: ServerResponse, url: URL) => void | Promise<void>,
): RequestListener {
  return async (request, response) => {
    try {
      if (isMeantForUs(request)) await answer(request, response, new URL(request.url ?? '/', 'http://localhost'));
      else response.writeHead(403).end();
    } catch (error) {
      if (response.headersSent) response.end();
      else sendJson(response, 400, JSON.stringify({ err: failureText(error) }));
    }
  };
}
