import type { IncomingMessage } from 'node:http';

/** Where the app is. This name and no other: pages of the vault name it when they tell the app something. */
export function appOrigin(port: number): string {
  return `http://localhost:${port}`;
}

/**
 * Where the vault's files are: for browsers another site than the app, which they keep in a process of its own. So a page
 * that never ends holds up nothing but itself.
 */
export function filesOrigin(port: number): string {
  return `http://127.0.0.1:${port}`;
}

/** Whether the Host header names an origin. Guards against DNS rebinding, where another name is pointed here. */
export function isMeantFor(origin: string, { headers }: IncomingMessage): boolean {
  return `http://${headers.host}` === origin;
}

/** Whether a request comes from a page of an origin, or from no page at all. */
export function comesFrom(origin: string, { headers }: IncomingMessage): boolean {
  const site = headers['sec-fetch-site'] ?? 'none';
  return (headers.origin ?? origin) === origin && (site === 'same-origin' || site === 'none');
}
