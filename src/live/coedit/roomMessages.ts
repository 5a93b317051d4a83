import { createDecoder, readVarUint, readVarUint8Array } from 'lib0/decoding';
import { createEncoder, encode, hasContent, toUint8Array } from 'lib0/encoding';
import { applyAwarenessUpdate, encodeAwarenessUpdate, removeAwarenessStates } from 'y-protocols/awareness';
import {
  messageYjsSyncStep1,
  messageYjsSyncStep2,
  readSyncMessage,
  writeSyncStep1,
  writeUpdate,
} from 'y-protocols/sync';
import * as Y from 'yjs';
import { errorText } from '../../bridge/hostErrors';
import { liveSend } from '../../bridge/liveEvents';
import { sha256Hex } from '../../bridge/sha256';
import { type CoeditOp, coeditOps, encodeCoeditFrames, FrameAssembler } from './frames';
import { decodeHashList, encodeHashList } from './hashList';
import type { AwarenessChange } from './peerCarets';
import type { SharedNote } from './SharedNote';
import { type Awaited, SyncBarrier } from './SyncBarrier';
import { coeditGoneOrigin, coeditRemoteOrigin } from './sharedText';

const updateBatchMs = 50;
const awarenessDelayMs = 100;
/** Edits that build on others wait this long for them. */
const gapLimitMs = 5000;

/** Keeps a shared note in step with a room. Nothing here throws for what the host or a peer does. */
export class RoomMessages {
  /** Null before the join and after `close`: nothing is sent then. */
  room: string | null = null;
  /** Whether the room has sent any content. */
  remoteSeen = false;
  readonly barrier = new SyncBarrier();
  readonly #frames = new FrameAssembler();
  /** Whose caret goes when a connection leaves. */
  readonly #clientByConn = new Map<string, number>();
  /** The last hash that came alone: before a request, its token. */
  readonly #lastToldBy = new Map<string, readonly string[]>();
  readonly #pending: Uint8Array[] = [];
  #msgId = 0;
  #gapTimer: ReturnType<typeof setTimeout> | undefined;
  #updateTimer: ReturnType<typeof setTimeout> | undefined;
  #awarenessTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(public note: SharedNote) {
    this.#listen();
  }

  /**
   * Goes on with a note that has grown from the same as this one: Yjs joins both exactly. What still waits for its missing part
   * is left out: nobody could tell yet whether it came from the file, and would stand twice.
   */
  goOnWith(note: SharedNote): void {
    const { doc, recentHashes } = this.note;
    const update = this.#withoutGaps(() => Y.encodeStateAsUpdate(doc));
    Y.applyUpdate(note.doc, update, coeditRemoteOrigin);
    if (this.#hasText) for (const hash of recentHashes.list()) note.recentHashes.add(hash);
    this.#pending.push(Y.encodeStateAsUpdate(note.doc, Y.encodeStateVector(doc)));
    this.note.destroy();
    this.note = note;
    this.#listen();
  }

  /** Asks the others for what this document lacks. */
  sendStep1(): void {
    const message = encode((encoder) => writeSyncStep1(encoder, this.note.doc));
    this.#send(coeditOps.sync, message);
  }

  /** `onComplete` runs when all that the others have written up to now is here. */
  waitForPeers(who: Awaited, onComplete: (requesters: string[]) => void): void {
    const token = sha256Hex(`sync ${this.note.doc.clientID} ${this.#msgId}`);
    this.sendHashes([token]);
    this.sendStep1();
    this.barrier.begin(token, who, onComplete);
  }

  sendAwareness(): void {
    if (this.note.awareness.getLocalState() !== null) this.#sendOwnState();
  }

  /** Edits that wait go first: whoever knows a hash must have its text, or would save an older one over it. */
  sendHashes(hashes = this.note.recentHashes.list()): void {
    this.#sendPending();
    if (this.#pending.length === 0) this.#send(coeditOps.hashes, encodeHashList(hashes));
  }

  /** Whether edits have come that build on others that haven't. It doesn't stay so for longer than some seconds. */
  get hasGaps(): boolean {
    const { pendingStructs, pendingDs } = this.note.doc.store;
    return pendingStructs !== null || pendingDs !== null;
  }

  receive(conn: string, frame: Uint8Array): void {
    const message = this.#frames.accept(conn, frame, Date.now());
    if (!message) return;
    const { op, payload } = message;
    this.barrier.onHeard(conn);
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

  /** Sends what still waits, and takes all carets back. The note can go on in another room. */
  close(): void {
    const { doc, awareness } = this.note;
    this.#sendPending();
    if (awareness.getLocalState() !== null) {
      awareness.setLocalState(null);
      this.#sendOwnState();
    }
    for (const conn of [...this.#clientByConn.keys()]) this.forget(conn);
    doc.off('update', this.#onUpdate);
    awareness.off('update', this.#onAwareness);
    clearTimeout(this.#awarenessTimer);
    clearTimeout(this.#gapTimer);
    this.room = null;
    this.barrier.close();
  }

  #listen(): void {
    this.note.doc.on('update', this.#onUpdate);
    this.note.awareness.on('update', this.#onAwareness);
  }

  readonly #onUpdate = (update: Uint8Array, origin: unknown): void => {
    if (origin === coeditRemoteOrigin) return;
    this.#pending.push(update);
    this.#updateTimer ??= setTimeout(() => this.#sendPending(), updateBatchMs);
  };

  readonly #onAwareness = (change: AwarenessChange, origin: unknown): void => {
    if (origin === 'local') this.#scheduleAwareness();
    else if (typeof origin === 'string') this.#trackClient(origin, change);
  };

  #receiveSync(conn: string, payload: Uint8Array): void {
    const reply = createEncoder();
    let type: number;
    try {
      requirePlainText(payload);
      const read = () => readSyncMessage(createDecoder(payload), reply, this.note.doc, coeditRemoteOrigin, rethrow);
      type = isRequest(payload) ? this.#withoutGaps(read) : read();
    } catch (error) {
      console.warn(`orvu: dropped a malformed co-editing frame: ${errorText(error)}`);
      return;
    }
    this.#limitGaps();
    if (type === messageYjsSyncStep2) this.barrier.onEdits(conn);
    if (hasContent(reply)) this.#send(coeditOps.sync, toUint8Array(reply));
    if (type === messageYjsSyncStep1) {
      this.barrier.onRequest(conn);
      this.sendHashes(this.#hasText ? this.note.recentHashes.list() : (this.#lastToldBy.get(conn) ?? []));
      this.sendAwareness();
    } else if (this.note.doc.store.clients.size > 0) {
      this.remoteSeen = true;
    }
  }

  /** Yjs would pass on what still waits for its missing part, and who gets that would wait as well. */
  #withoutGaps<T>(answer: () => T): T {
    const { store } = this.note.doc;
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
      Object.assign(this.note.doc.store, { pendingStructs: null, pendingDs: null });
      this.sendStep1();
    }, gapLimitMs);
  }

  #receiveAwareness(conn: string, payload: Uint8Array): void {
    try {
      if (readVarUint(createDecoder(payload)) > 1) throw new Error('it speaks for several editors');
      applyAwarenessUpdate(this.note.awareness, payload, conn);
    } catch (error) {
      console.warn(`orvu: dropped a malformed awareness frame: ${errorText(error)}`);
    }
    this.barrier.onCaret(conn);
  }

  /**
   * Whether the room's text is here. Until then, a hash of the others tells nothing: they may leave before their text has
   * come, and whatever the next text lacks would count as deleted.
   */
  get #hasText(): boolean {
    return this.note.awareness.getLocalState() !== null || (this.remoteSeen && !this.hasGaps);
  }

  #receiveHashes(conn: string, hashes: readonly string[]): void {
    if (hashes.length === 1) this.#lastToldBy.set(conn, hashes);
    const { recentHashes } = this.note;
    const known = this.#hasText ? hashes : hashes.filter((hash) => hash === sha256Hex(''));
    // One alone was saved just now. A list may be older than what is known here.
    for (const hash of known) if (hashes.length === 1 || !recentHashes.has(hash)) recentHashes.add(hash);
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
    if (client === undefined || client === this.note.doc.clientID) return;
    const { awareness } = this.note;
    removeAwarenessStates(awareness, [client], coeditGoneOrigin);
    // Else the same caret would count as old news when its owner is back.
    awareness.meta.delete(client);
  }

  #scheduleAwareness(): void {
    // A newcomer is told on joining. Each frame would wake the phone's radio.
    if (this.note.awareness.getLocalState() === null || this.barrier.isAlone) return;
    this.#awarenessTimer ??= setTimeout(() => {
      this.#awarenessTimer = undefined;
      this.sendAwareness();
    }, awarenessDelayMs);
  }

  #sendOwnState(): void {
    this.#send(coeditOps.awareness, encodeAwarenessUpdate(this.note.awareness, [this.note.doc.clientID]));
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

/** Whether it asks for missing edits. */
function isRequest(syncMessage: Uint8Array): boolean {
  return readVarUint(createDecoder(syncMessage)) === messageYjsSyncStep1;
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
