import { createHash } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';

/** Part of the protocol: proves that the answer comes from somebody who speaks it. */
const protocolMark = '258EAFA5-E914-47DA-95CA-C5AB0DC85B11';
const wholeText = 0x81;
const end = Buffer.of(0x88, 0);

export interface PushSocket {
  send(text: string): void;
  close(): void;
}

/**
 * Opens a WebSocket that only ever sends texts. (Chromium keeps six HTTP/1.1 connections to a server at most, for all its
 * windows together; sockets don't count, while other streams would soon leave none for the pages' calls.)
 */
export function openPushSocket({ headers }: IncomingMessage, socket: Duplex, onClose: () => void): PushSocket {
  const accept = createHash('sha1').update(`${headers['sec-websocket-key']}${protocolMark}`).digest('base64');
  socket.write(
    `HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: ${accept}\r\n\r\n`,
  );
  // Pages say nothing here but good-bye.
  socket.once('data', () => socket.end(end));
  socket.once('close', onClose);
  return {
    send(text) {
      const bytes = Buffer.from(text);
      socket.write(Buffer.concat([frameStart(bytes.length), bytes]));
    },
    close: () => socket.end(end),
  };
}

/** The length stands in one byte, or behind it in two or eight. */
function frameStart(length: number): Buffer {
  if (length < 126) return Buffer.of(wholeText, length);
  const start = Buffer.alloc(length < 65_536 ? 4 : 10);
  start[0] = wholeText;
  start[1] = length < 65_536 ? 126 : 127;
  if (length < 65_536) start.writeUInt16BE(length, 2);
  else start.writeBigUInt64BE(BigInt(length), 2);
  return start;
}
