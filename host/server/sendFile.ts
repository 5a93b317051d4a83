import { createReadStream, type Stats, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream';
import { mediaType } from './mediaTypes';

/** Answers with a file, or with the part that its Range header names: media players seek. */
export function sendFile(request: IncomingMessage, response: ServerResponse, place: string): void {
  const stat = statSync(place, { throwIfNoEntry: false });
  if (!stat?.isFile()) {
    response.writeHead(404).end();
    return;
  }
  const tag = `"${stat.size}-${stat.mtimeMs}"`;
  response.setHeader('Content-Type', mediaType(place));
  response.setHeader('X-Content-Type-Options', 'nosniff');
  response.setHeader('Accept-Ranges', 'bytes');
  response.setHeader('ETag', tag);
  // Kept, but asked about each time: a picture may change under its name.
  response.setHeader('Cache-Control', 'no-cache');
  if (request.headers['if-none-match'] === tag) {
    response.writeHead(304).end();
    return;
  }
  const range = askedRange(request, stat, tag);
  if (range === 'none') {
    response.writeHead(416, { 'Content-Range': `bytes */${stat.size}` }).end();
    return;
  }
  const { start, end } = range ?? { start: 0, end: stat.size - 1 };
  response.setHeader('Content-Length', end - start + 1);
  if (range) response.setHeader('Content-Range', `bytes ${start}-${end}/${stat.size}`);
  response.writeHead(range ? 206 : 200);
  if (request.method === 'HEAD' || stat.size === 0) response.end();
  // Whoever stops listening in the middle is no fault.
  else pipeline(createReadStream(place, { start, end }), response, () => {});
}

interface Range {
  readonly start: number;
  /** Included. */
  readonly end: number;
}

/** The asked part. Null: the whole file. "none": there is no such part. Several parts at once count as the whole. */
function askedRange({ headers }: IncomingMessage, { size }: Stats, tag: string): Range | null | 'none' {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(headers.range ?? '') ?? [];
  if (!first && !last) return null;
  if (headers['if-range'] && headers['if-range'] !== tag) return null;
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  return start <= end ? { start, end } : 'none';
}
