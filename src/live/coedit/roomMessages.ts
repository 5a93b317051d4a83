import { createDecoder, readVarUint, readVarUint8Array } from 'lib0/decoding';
import { createEncoder, encode, hasContent, toUint8Array } from 'lib0/encoding';
import {
  type Awareness,
  applyAwarenessUpdate,
  encodeAwarenessUpdate,
  removeAwarenessStates,
} from 'y-protocols/awareness';
import { messageYjsSyncStep1, readSyncMessage, writeSyncStep1, writeUpdate } from 'y-protocols/sync';
import * as Y from 'yjs';
import { errorText } from '../../bridge/hostErrors';
import { liveSend } from '../../bridge/liveEvents';
import { sha256Hex } from '../../bridge/sha256';
import { type CoeditOp, coeditOps, encodeCoeditFrames, FrameAssembler } from './frames';
import { decodeHashList, encodeHashList, HashRing } from './hashList';
import type { AwarenessChange } from './peerCarets';
import { type Called, RollCall } from './RollCall';
import { coeditGoneOrigin, coeditRemoteOrigin } from './sharedText';

const updateBatchMs = 50;
const awarenessDelayMs = 100;

/** Keeps a Yjs document and its awareness in step with a room. Nothing here throws for what the host or a peer does. */
export class RoomMessages {
  /** Null before the join and after `close`: nothing is sent then. */
  room: string | null = null;
  /** Whether the room has sent any content. */
  remoteSeen = false;
  readonly ring = new HashRing();
  readonly rollCall = new RollCall();
  readonly #doc: Y.Doc;
  readonly #awareness: Awareness;
  readonly #frames = new FrameAssembler();
  /** Whose carets go when a connection leaves. */
  readonly #clientsByConn = new Map<string, Set<number>>();
  readonly #pending: Uint8Array[] = [];
  #msgId = 0;
  #updateTimer: ReturnType<typeof setTimeout> | undefined;
  #awarenessTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(awareness: Awareness) {
    this.#doc = awareness.doc;
    this.#awareness = awareness;
    this.#doc.on('update', (update, origin) => {
      if (origin === coeditRemoteOrigin) return;
      this.#pending.push(update);
      this.#updateTimer ??= setTimeout(() => this.#sendPending(), updateBatchMs);
    });
    awareness.on('update', (change: AwarenessChange, origin: unknown) => {
      if (origin === 'local') this.#scheduleAwareness();
      else if (typeof origin === 'string') this.#trackClients(origin, change);
    });
  }

  /** Asks the others for what this document lacks. */
  sendStep1(): void {
    const message = encode((encoder) => writeSyncStep1(encoder, this.#doc));
    this.#send(coeditOps.sync, message);
  }

  /** `goOn` runs when all that the others have written up to now is here. */
  callRoll(who: Called, goOn: (askers: string[]) => void): void {
    const mark = sha256Hex(`roll call ${this.#doc.clientID} ${this.#msgId}`);
    this.sendHashes([mark]);
    this.sendStep1();
    this.rollCall.begin(mark, who, goOn);
  }

  sendAwareness(): void {
    if (this.#awareness.getLocalState() !== null) this.#sendOwnState();
  }

  /** Edits that wait go first: whoever knows a hash must have its text, or would save an older one over it. */
  sendHashes(hashes = this.ring.list()): void {
    this.#sendPending();
    if (this.#pending.length === 0) this.#send(coeditOps.hashes, encodeHashList(hashes));
  }

  /** Whether edits have come that build on others that haven't. */
  get hasGaps(): boolean {
    const { pendingStructs, pendingDs } = this.#doc.store;
    return pendingStructs !== null || pendingDs !== null;
  }

  receive(conn: string, frame: Uint8Array): void {
    const message = this.#frames.accept(conn, frame, Date.now());
    if (!message) return;
    const { op, payload } = message;
    this.rollCall.onHeard(conn);
    if (op === coeditOps.sync) this.#receiveSync(conn, payload);
    else if (op === coeditOps.awareness) this.#receiveAwareness(conn, payload);
    else this.#receiveHashes(conn, decodeHashList(payload));
  }

  /** A connection has left: its carets and unfinished messages go. */
  forget(conn: string): void {
    const clients = [...(this.#clientsByConn.get(conn) ?? [])].filter((client) => client !== this.#doc.clientID);
    this.#clientsByConn.delete(conn);
    this.#frames.forget(conn);
    removeAwarenessStates(this.#awareness, clients, coeditGoneOrigin);
    this.rollCall.onLeft(conn);
  }

  /** Sends what still waits, and takes the own caret back. */
  close(): void {
    clearTimeout(this.#awarenessTimer);
    this.#sendPending();
    if (this.#awareness.getLocalState() !== null) {
      this.#awareness.setLocalState(null);
      this.#sendOwnState();
    }
    this.room = null;
    this.rollCall.close();
  }

  #receiveSync(conn: string, payload: Uint8Array): void {
    const reply = createEncoder();
    let type: number;
    try {
      requirePlainText(payload);
      type = readSyncMessage(createDecoder(payload), reply, this.#doc, coeditRemoteOrigin, rethrow);
    } catch (error) {
      console.warn(`orvu: dropped a malformed co-editing frame: ${errorText(error)}`);
      return;
    }
    if (hasContent(reply)) this.#send(coeditOps.sync, toUint8Array(reply));
    if (type === messageYjsSyncStep1) {
      this.rollCall.onRequest(conn);
      this.sendHashes();
      this.sendAwareness();
    } else if (this.#doc.store.clients.size > 0) {
      this.remoteSeen = true;
    }
  }

  #receiveAwareness(conn: string, payload: Uint8Array): void {
    try {
      applyAwarenessUpdate(this.#awareness, payload, conn);
    } catch (error) {
      console.warn(`orvu: dropped a malformed awareness frame: ${errorText(error)}`);
    }
    this.rollCall.onCaret(conn);
  }

  #receiveHashes(conn: string, hashes: readonly string[]): void {
    for (const hash of hashes) this.ring.add(hash);
    this.rollCall.onHashes(conn, hashes);
  }

  #trackClients(conn: string, { added, updated, removed }: AwarenessChange): void {
    const clients = new Set([...(this.#clientsByConn.get(conn) ?? []), ...added, ...updated]);
    for (const client of removed) clients.delete(client);
    this.#clientsByConn.set(conn, clients);
  }

  #scheduleAwareness(): void {
    if (this.#awareness.getLocalState() === null) return;
    this.#awarenessTimer ??= setTimeout(() => {
      this.#awarenessTimer = undefined;
      this.sendAwareness();
    }, awarenessDelayMs);
  }

  #sendOwnState(): void {
    this.#send(coeditOps.awareness, encodeAwarenessUpdate(this.#awareness, [this.#doc.clientID]));
  }

  /** What can't be sent waits for the next try. */
  #sendPending(): void {
    clearTimeout(this.#updateTimer);
    this.#updateTimer = undefined;
    if (this.#pending.length === 0) return;
    const message = encode((encoder) => writeUpdate(encoder, Y.mergeUpdates(this.#pending)));
    if (this.#send(coeditOps.sync, message)) this.#pending.length = 0;
  }

  #send(op: CoeditOp, payload: Uint8Array): boolean {
    if (this.room === null) return false;
    this.#msgId = (this.#msgId + 1) >>> 0;
    try {
      for (const frame of encodeCoeditFrames(op, payload, this.#msgId)) liveSend(this.room, frame);
      return true;
    } catch (error) {
      console.warn(`orvu: could not send a co-editing message: ${errorText(error)}`);
      return false;
    }
  }
}

/** Left to itself, y-protocols swallows the failure of an update. */
function rethrow(error: Error): never {
  throw error;
}

/** A Yjs text can hold objects, too. y-codemirror.next would hand them to CodeMirror, which then never returns. */
function requirePlainText(syncMessage: Uint8Array): void {
  const decoder = createDecoder(syncMessage);
  if (readVarUint(decoder) === messageYjsSyncStep1) return;
  for (const struct of Y.decodeUpdate(readVarUint8Array(decoder)).structs) {
    const content = struct instanceof Y.Item ? struct.content : null;
    if (content?.isCountable() && !(content instanceof Y.ContentString)) throw new Error('it holds more than text');
  }
}
