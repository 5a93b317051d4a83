import { createDecoder } from 'lib0/decoding';
import { createEncoder, encode, hasContent, toUint8Array } from 'lib0/encoding';
import { Awareness, encodeAwarenessUpdate } from 'y-protocols/awareness';
import { messageYjsSyncStep1, readSyncMessage, writeSyncStep1 } from 'y-protocols/sync';
import * as Y from 'yjs';
import { host } from './pageHost';
import { fromBase64, toBase64 } from '../../host/core/base64';
import type { Json } from '../../host/core/host';

/** Another build in a note's room. It only answers requests: its edits reach nobody who doesn't ask for them. */
export async function plainPeer(path: string): Promise<{ readonly text: Y.Text; ask(): void; close(): void }> {
  const doc = new Y.Doc();
  const awareness = new Awareness(doc);
  const hashes: number[] = [];
  const connection = host.connectAnother('second', (_, event) => {
    const { type, data } = Object(event);
    if (type === 'eph') setTimeout(() => receive(fromBase64(data)), 100);
  });
  const room = (await connection.request('host.liveDocJoin', [path])) as Json;
  const send = (op: number, payload: Iterable<number>) =>
    connection.call('host.liveSend', [room, toBase64(Uint8Array.of(2, op, ...payload))]);

  function receive([, op, ...payload]: Uint8Array): void {
    if (op === 2) hashes.push(...payload);
    if (op !== 0) return;
    const reply = createEncoder();
    const type = readSyncMessage(createDecoder(Uint8Array.from(payload)), reply, doc, null);
    if (hasContent(reply)) send(0, toUint8Array(reply));
    if (type !== messageYjsSyncStep1) return;
    send(2, hashes);
    send(1, encodeAwarenessUpdate(awareness, [doc.clientID]));
  }

  const ask = () =>
    void send(
      0,
      encode((encoder) => writeSyncStep1(encoder, doc)),
    );
  ask();
  return {
    text: doc.getText('md'),
    ask,
    close() {
      connection.close();
      doc.destroy();
    },
  };
}
