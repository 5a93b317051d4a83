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
import { decodeHashList, encodeHashList, RecentHashes } from './hashList';
import type { AwarenessChange } from './peerCarets';
import { type Awaited, SyncBarrier } from './SyncBarrier';
import { coeditGoneOrigin, coeditRemoteOrigin } from './sharedText';

const updateBatchMs = 50;
const awarenessDelayMs = 100;
/** Edits that build on others wait this long for them. */
const gapLimitMs = 5000;

/** Keeps a Yjs document and its awareness in step with a room. Nothing here throws for what the host or a peer does. */
export class RoomMessages {
  /** Null before the join, after `leave` and after `close`: nothing is sent then. */
  room: string | null = null;
  /**
   * Set while the room may have another document than this one: both together would double the text. Nothing is sent or
   * taken in then, and this hears which Yjs clients have written what somebody in the room has.
   */
  #onStranger: ((conn: string, clients: ReadonlySet<number>) => void) | null = null;
  /** What was asked meanwhile. */
  readonly #unanswered = new Map<string, Uint8Array>();
  /** Whether the room has sent any content. */
  remoteSeen = false;
  readonly recentHashes = new RecentHashes();
  readonly barrier = new SyncBarrier();
  readonly #doc: Y.Doc;
  readonly #awareness: Awareness;
  readonly #frames = new FrameAssembler();
  /** Whose caret goes when a connection leaves. */
  readonly #clientByConn = new Map<string, number>();
  readonly #pending: Uint8Array[] = [];
  #msgId = 0;
  #gapTimer: ReturnType<typeof setTimeout> | undefined;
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
      else if (typeof origin === 'string') this.#trackClient(origin, change);
    });
  }

  /** Asks the others for what this document lacks. */
  sendStep1(): void {
    const message = encode((encoder) => writeSyncStep1(encoder, this.#doc));
    this.#send(coeditOps.sync, message);
  }

  /** `onComplete` runs when all that the others have written up to now is here. */
  waitForPeers(who: Awaited, onComplete: (requesters: string[]) => void): void {
    const token = sha256Hex(`sync ${this.#doc.clientID} ${this.#msgId}`);
    this.sendHashes([token]);
    this.sendStep1();
    this.barrier.begin(token, who, onComplete);
  }

  sendAwareness(): void {
    if (this.#awareness.getLocalState() !== null) this.#sendOwnState();
  }

  /** Edits that wait go first: whoever knows a hash must have its text, or would save an older one over it. */
  sendHashes(hashes = this.recentHashes.list()): void {
    this.#sendPending();
    if (this.#pending.length === 0) this.#send(coeditOps.hashes, encodeHashList(hashes));
  }

  /** Whether edits have come that build on others that haven't. It doesn't stay so for longer than some seconds. */
  get hasGaps(): boolean {
    const { pendingStructs, pendingDs } = this.#doc.store;
    return pendingStructs !== null || pendingDs !== null;
  }

  /** Goes to another room with the same document. */
  leave(): void {
    this.#sendPending();
    for (const conn of [...this.#clientByConn.keys()]) this.forget(conn);
    this.room = null;
    this.barrier.close();
  }

  /** See `#onStranger`. */
  hold(onStranger: (conn: string, clients: ReadonlySet<number>) => void): void {
    this.#onStranger = onStranger;
    this.#unanswered.clear();
  }

  /** The document is the room's, or the room has none. */
  release(): void {
    this.#onStranger = null;
    for (const [conn, request] of this.#unanswered) this.#receiveSync(conn, request);
    this.#unanswered.clear();
    // Others forgot the caret when this session left the room before, and would take it for old news.
    this.#awareness.setLocalState(this.#awareness.getLocalState());
  }

  receive(conn: string, frame: Uint8Array): void {
    const message = this.#frames.accept(conn, frame, Date.now());
    if (!message) return;
    const { op, payload } = message;
    this.barrier.onHeard(conn);
    if (this.#onStranger && op !== coeditOps.sync) return;
    if (op === coeditOps.sync) this.#receiveSync(conn, payload);
    else if (op === coeditOps.awareness) this.#receiveAwareness(conn, payload);
    else this.#receiveHashes(conn, decodeHashList(payload));
  }

  /** A connection has left: its carets and unfinished messages go. */
  forget(conn: string): void {
    this.#removeCaret(this.#clientByConn.get(conn));
    this.#clientByConn.delete(conn);
    this.#frames.forget(conn);
    this.barrier.onLeft(conn);
  }

  /** Sends what still waits, and takes the own caret back. */
  close(): void {
    clearTimeout(this.#awarenessTimer);
    clearTimeout(this.#gapTimer);
    this.#sendPending();
    if (this.#awareness.getLocalState() !== null) {
      this.#awareness.setLocalState(null);
      this.#sendOwnState();
    }
    this.room = null;
    this.barrier.close();
  }

  #receiveSync(conn: string, payload: Uint8Array): void {
    const reply = createEncoder();
    let type: number;
    try {
      if (this.#onStranger) {
        if (!isRequest(payload)) return;
        const clients = clientsIn(payload);
        this.#unanswered.set(conn, payload);
        this.#onStranger(conn, clients);
        return;
      }
      requirePlainText(payload);
      const read = () => readSyncMessage(createDecoder(payload), reply, this.#doc, coeditRemoteOrigin, rethrow);
      type = isRequest(payload) ? this.#withoutGaps(read) : read();
    } catch (error) {
      console.warn(`orvu: dropped a malformed co-editing frame: ${errorText(error)}`);
      return;
    }
    this.#limitGaps();
    if (hasContent(reply)) this.#send(coeditOps.sync, toUint8Array(reply));
    if (type === messageYjsSyncStep1) {
      this.barrier.onRequest(conn);
      this.sendHashes();
      this.sendAwareness();
    } else if (this.#doc.store.clients.size > 0) {
      this.remoteSeen = true;
    }
  }

  /** Yjs would pass on what still waits for its missing part, and who gets that would wait as well. */
  #withoutGaps<T>(answer: () => T): T {
    const { store } = this.#doc;
    const { pendingStructs, pendingDs } = store;
    Object.assign(store, { pendingStructs: null, pendingDs: null });
    try {
      return answer();
    } finally {
      Object.assign(store, { pendingStructs, pendingDs });
    }
  }

  /** The missing part may never come. Then the rest is dropped, and all that the others have is asked for once more. */
  #limitGaps(): void {
    if (!this.hasGaps) {
      clearTimeout(this.#gapTimer);
      this.#gapTimer = undefined;
      return;
    }
    this.#gapTimer ??= setTimeout(() => {
      this.#gapTimer = undefined;
      Object.assign(this.#doc.store, { pendingStructs: null, pendingDs: null });
      this.sendStep1();
    }, gapLimitMs);
  }

  #receiveAwareness(conn: string, payload: Uint8Array): void {
    try {
      if (readVarUint(createDecoder(payload)) > 1) throw new Error('it speaks for several editors');
      applyAwarenessUpdate(this.#awareness, payload, conn);
    } catch (error) {
      console.warn(`orvu: dropped a malformed awareness frame: ${errorText(error)}`);
    }
    this.barrier.onCaret(conn);
  }

  #receiveHashes(conn: string, hashes: readonly string[]): void {
    for (const hash of hashes) this.recentHashes.add(hash);
    this.barrier.onHashes(conn, hashes);
  }

  /** A connection has one caret, the newest: thousands would freeze the page. */
  #trackClient(conn: string, { added, updated, removed }: AwarenessChange): void {
    const before = this.#clientByConn.get(conn);
    const [client = before] = [...added, ...updated];
    if (client === undefined || removed.includes(client)) this.#clientByConn.delete(conn);
    else this.#clientByConn.set(conn, client);
    if (before !== client) this.#removeCaret(before);
  }

  #removeCaret(client: number | undefined): void {
    if (client === undefined || client === this.#doc.clientID) return;
    removeAwarenessStates(this.#awareness, [client], coeditGoneOrigin);
  }

  #scheduleAwareness(): void {
    // A newcomer is told on joining. Each frame would wake the phone's radio.
    if (this.#awareness.getLocalState() === null || this.barrier.isAlone) return;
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
    if (this.room === null || this.#onStranger) return false;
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

/** Whether it asks for missing edits. */
function isRequest(syncMessage: Uint8Array): boolean {
  return readVarUint(createDecoder(syncMessage)) === messageYjsSyncStep1;
}

/** Who has written what the sender of such a request has. */
function clientsIn(request: Uint8Array): ReadonlySet<number> {
  const decoder = createDecoder(request);
  readVarUint(decoder);
  return new Set(Y.decodeStateVector(readVarUint8Array(decoder)).keys());
}

/** A Yjs text can hold objects, too. y-codemirror.next would hand them to CodeMirror, which then never returns. */
function requirePlainText(syncMessage: Uint8Array): void {
  if (isRequest(syncMessage)) return;
  const decoder = createDecoder(syncMessage);
  readVarUint(decoder);
  for (const struct of Y.decodeUpdate(readVarUint8Array(decoder)).structs) {
    const content = struct instanceof Y.Item ? struct.content : null;
    if (content?.isCountable() && !(content instanceof Y.ContentString)) throw new Error('it holds more than text');
  }
}
