import type { Server } from 'node:http';
import { errorCode } from './diskErrors';

/** "localhost" means one or the other, depending on the browser, so a port is ours only when both are. */
const loopback = ['127.0.0.1', '::1'];

export interface OpenPort {
  readonly port: number;
  close(): void;
}

/**
 * Lets servers listen for this machine alone, at the first port of `from`, `from + 1` … that is free; `newServer` gives
 * one for each address. Null: no port is free.
 */
export async function openPort(newServer: () => Server, from: number, tries: number): Promise<OpenPort | null> {
  for (let port = from; port < from + tries; port++) {
    const servers = loopback.map(newServer);
    const close = () => {
      for (const server of servers) {
        server.close();
        server.closeAllConnections();
      }
    };
    try {
      for (const [index, server] of servers.entries()) await listen(server, port, loopback[index]);
      return { port, close };
    } catch (error) {
      close();
      if (errorCode(error) !== 'EADDRINUSE') throw error;
    }
  }
  return null;
}

/** A machine that lacks one kind of address does without. */
function listen(server: Server, port: number, address: string | undefined): Promise<void> {
  return new Promise((resolve, reject) => {
    server.once('error', (error) => {
      const isMissing = ['EADDRNOTAVAIL', 'EAFNOSUPPORT'].includes(errorCode(error) ?? '');
      if (isMissing) resolve();
      else reject(error);
    });
    server.listen(port, address, resolve);
  });
}
