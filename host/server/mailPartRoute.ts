/*
 * Answers a request for one picture inside a mail: the address yields two ids, the host looks the
 * part up by them, and its base64 content goes out as raw bytes. What can't be read and what is no
 * image get the same empty 404.
 */
import type { ServerResponse } from 'node:http';
import type { AnswerOf } from '../../src/bridge/records/contract';
import type { MailStoreRequests } from '../../src/bridge/records/mailMethods';
import type { Connection } from '../core/host';
import { sandboxScripts } from './sandboxScripts';

export const mailPartAddress = /^\/__mail\/cid\/(\w+)\/(\w+)$/;

/** A picture that a mail shows inside its text. Other files of mails aren't served. */
export function sendMailPart(host: Connection, response: ServerResponse, pathname: string): void {
  const part = readPart(host, mailPartAddress.exec(pathname)?.slice(1) ?? []);
  if (!part?.mime.startsWith('image/')) {
    response.writeHead(404).end();
    return;
  }
  // `image/svg+xml` passes the check above too, and an SVG can hold scripts.
  sandboxScripts(response, part.mime);
  response.writeHead(200, {
    'Content-Type': part.mime,
    'X-Content-Type-Options': 'nosniff',
    'Cache-Control': 'no-store',
  });
  response.end(Buffer.from(part.bytes, 'base64'));
}

function readPart(host: Connection, messageAndPart: readonly string[]) {
  try {
    return host.call('host.mail', ['inlinePart', messageAndPart]) as AnswerOf<MailStoreRequests['inlinePart']>;
  } catch {
    return null;
  }
}
