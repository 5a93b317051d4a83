import { builtFile, ownPage } from './builtFiles';
import { hostRoutes, type RouteContext } from './hostRoutes';
import { comesFrom } from './originChecks';
import { sendFile } from './sendFile';

const namedPages: Readonly<Record<string, string>> = { '/': 'index.html', '/gallery': 'gallery.html' };

/** Answers whatever a browser asks at the page's address: the host's routes, our pages, and the files they load. */
export async function answerPage(project: string, context: RouteContext): Promise<void> {
  const { request, response, url } = context;
  if (url.pathname.startsWith('/host/')) return answerHost(context);
  const name = namedPages[url.pathname] ?? decodeURIComponent(url.pathname).slice(1);
  const place = builtFile(project, name);
  // Clickjacking: another site could lay a page of ours under a finger that means to touch something else.
  response.setHeader('X-Frame-Options', 'SAMEORIGIN');
  // Its address holds the key.
  response.setHeader('Referrer-Policy', 'same-origin');
  if (!place) response.writeHead(404, { 'Content-Type': 'text/plain' }).end(`There is no ${name} here.`);
  else if (!name.endsWith('.html')) sendFile(request, response, place);
  else {
    response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' });
    response.end(ownPage(place, context.assetOrigin));
  }
}

async function answerHost(context: RouteContext): Promise<void> {
  const { request, response, url } = context;
  const route = hostRoutes.get(`${request.method} ${url.pathname}`);
  if (!comesFrom(new URL(context.bundleOrigin).origin, request)) response.writeHead(403).end();
  else if (route) await route(context);
  else response.writeHead(404).end();
}
