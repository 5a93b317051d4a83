import type { IncomingMessage } from 'node:http';

/** The names under which browsers reach this machine. */
const names = ['localhost', '127.0.0.1', '[::1]'];

export function originsOf(port: number | undefined): readonly string[] {
  return names.map((name) => `http://${name}:${port}`);
}

/** Whether the Host header names this machine. Guards against DNS rebinding, where another name is pointed here. */
export function hasLocalHostHeader({ headers, socket }: IncomingMessage): boolean {
  return originsOf(socket.localPort).includes(`http://${headers.host}`);
}

/** Whether a request comes from a page of the same port, or from no page at all. */
export function isSameOrigin({ headers, socket }: IncomingMessage): boolean {
  const site = headers['sec-fetch-site'] ?? 'none';
  const isOwnOrigin = headers.origin === undefined || originsOf(socket.localPort).includes(headers.origin);
  return isOwnOrigin && (site === 'same-origin' || site === 'none');
}

/** The machine as the request names it, at another port. */
export function originAtPort({ headers }: IncomingMessage, port: number): string {
  return `http://${headers.host?.replace(/:\d+$/, '')}:${port}`;
}
