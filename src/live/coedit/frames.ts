/** The bytes of a note's room. Other builds of the app read and write the same. */

/** What a message holds: Yjs' sync protocol, its awareness protocol, or hashes of texts. */
export const coeditOps = { sync: 0, awareness: 1, hashes: 2 } as const;
export type CoeditOp = (typeof coeditOps)[keyof typeof coeditOps];

export interface CoeditMessage {
  readonly op: CoeditOp;
  readonly payload: Uint8Array;
}

const roomMarker = 2;
const chunkOp = 3;
const frameLimit = 8192;
/** Marker, `chunkOp`, message id (4 bytes), index (2) and count (2), big-endian. */
const chunkHeaderBytes = 10;
const pieceBytes = frameLimit - chunkHeaderBytes;
const messageLimit = 8 * 1024 * 1024;
const chunkLimit = Math.ceil(messageLimit / pieceBytes);
const partialLifeMs = 30_000;
/** A sender finishes one message before the next, so only one that never ends any comes near this. */
const partialsPerSender = 16;

function isCoeditOp(op: unknown): op is CoeditOp {
  return op === coeditOps.sync || op === coeditOps.awareness || op === coeditOps.hashes;
}

/** The frames of one message in sending order, none above 8192 bytes. Throws for a message that is too long. */
export function encodeCoeditFrames(op: CoeditOp, payload: Uint8Array, messageId: number): Uint8Array[] {
  if (payload.length + 2 <= frameLimit) return [concatBytes([Uint8Array.of(roomMarker, op), payload])];
  const count = Math.ceil((payload.length + 1) / pieceBytes);
  if (count > chunkLimit) {
    throw new Error(`a ${payload.length}-byte co-editing message is over the ${messageLimit}-byte limit`);
  }
  const inner = concatBytes([Uint8Array.of(op), payload]);
  return Array.from({ length: count }, (_, index) => {
    const piece = inner.subarray(index * pieceBytes, (index + 1) * pieceBytes);
    return concatBytes([chunkHeader(messageId, index, count), piece]);
  });
}

function chunkHeader(messageId: number, index: number, count: number): Uint8Array {
  const header = new DataView(new ArrayBuffer(chunkHeaderBytes));
  header.setUint8(0, roomMarker);
  header.setUint8(1, chunkOp);
  header.setUint32(2, messageId);
  header.setUint16(6, index);
  header.setUint16(8, count);
  return new Uint8Array(header.buffer);
}

function concatBytes(parts: readonly Uint8Array[]): Uint8Array {
  const whole = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let offset = 0;
  for (const part of parts) {
    whole.set(part, offset);
    offset += part.length;
  }
  return whole;
}

interface PartialMessage {
  /** One slot for each chunk. */
  readonly parts: Uint8Array[];
  got: number;
  /** When its first chunk came. */
  readonly at: number;
}

/** Puts the frames of a room together again. What is malformed is dropped without a word. */
export class FrameAssembler {
  /** By sender and message id, oldest first. */
  readonly #partials = new Map<string, PartialMessage>();

  /** The message that this frame completes, or null. */
  accept(sender: string, frame: Uint8Array, now: number): CoeditMessage | null {
    if (frame[0] !== roomMarker) return null;
    const inner = frame[1] === chunkOp ? this.#acceptChunk(sender, frame, now) : frame.subarray(1);
    const op = inner?.[0];
    return inner && isCoeditOp(op) ? { op, payload: inner.subarray(1) } : null;
  }

  /** Drops the unfinished messages of a connection that has left. */
  forget(sender: string): void {
    for (const key of this.#keysOf(sender)) this.#partials.delete(key);
  }

  /** Drops the unfinished messages that began more than 30 s ago. */
  expire(now: number): void {
    for (const [key, { at }] of this.#partials) if (now - at > partialLifeMs) this.#partials.delete(key);
  }

  #acceptChunk(sender: string, frame: Uint8Array, now: number): Uint8Array | null {
    if (frame.length <= chunkHeaderBytes) return null;
    this.expire(now);
    const header = new DataView(frame.buffer, frame.byteOffset);
    const [index, count] = [header.getUint16(6), header.getUint16(8)];
    if (count < 2 || count > chunkLimit || index >= count) return null;
    const key = `${sender}\n${header.getUint32(2)}`;
    const partial = this.#partials.get(key) ?? this.#begin(sender, key, count, now);
    if (partial.parts.length !== count || partial.parts[index]) return null;
    partial.parts[index] = frame.slice(chunkHeaderBytes);
    if (++partial.got < count) return null;
    this.#partials.delete(key);
    return concatBytes(partial.parts);
  }

  #begin(sender: string, key: string, count: number, now: number): PartialMessage {
    for (const oldest of this.#keysOf(sender).slice(0, 1 - partialsPerSender)) this.#partials.delete(oldest);
    const partial = { parts: new Array<Uint8Array>(count), got: 0, at: now };
    this.#partials.set(key, partial);
    return partial;
  }

  #keysOf(sender: string): string[] {
    return [...this.#partials.keys()].filter((key) => key.startsWith(`${sender}\n`));
  }
}
