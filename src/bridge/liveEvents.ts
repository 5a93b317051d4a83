import { EventHub } from '../shared/eventHub';
import { isPlainObject } from '../shared/recordRules';
import { base64ToBytes, bytesToBase64 } from './base64';
import { callHost } from './hostCall';
import { requestHost } from './hostRequest';
import type { LiveStatus } from './records/sharing';

/** News of a room in which people write together. A field of the wrong type counts as absent. */
export interface LiveEvent {
  readonly type: unknown;
  readonly state: unknown;
  readonly room?: string;
  readonly conn?: string;
  readonly self?: true;
  readonly peers?: number;
  readonly from?: string;
  readonly data?: Uint8Array<ArrayBuffer>;
  readonly code?: string;
}

const liveEventListeners = new EventHub<LiveEvent>();

export function subscribeLiveEvents(listener: (event: LiveEvent) => void): () => void {
  return liveEventListeners.on(listener);
}

/** Takes what the host pushed; other people's programs have a say in it. */
export function deliverLiveEvent(pushed: Readonly<Record<string, unknown>>): void {
  const { type, state, room, conn, self, peers, from, data, code } = pushed;
  liveEventListeners.deliver({
    type,
    state,
    ...(typeof room === 'string' && { room }),
    ...(typeof conn === 'string' && { conn }),
    ...(self === true && { self }),
    ...(typeof peers === 'number' && { peers }),
    ...(typeof from === 'string' && { from }),
    ...(typeof data === 'string' && { data: base64ToBytes(data) }),
    ...(typeof code === 'string' && { code }),
  });
}

/** The connection to other people, and the rooms of the shared folders. */
export async function liveStatus(): Promise<LiveStatus> {
  const status = await requestHost('host.liveStatus');
  return isLiveStatus(status) ? status : { state: 'off', rooms: [] };
}

function isLiveStatus(value: unknown): value is LiveStatus {
  return isPlainObject(value) && Array.isArray(value.rooms);
}

/** Sends a message to everybody else in a room. */
export function liveSend(room: string, bytes: Uint8Array): void {
  callHost('host.liveSend', [room, bytesToBase64(bytes)]);
}

/** Joins the room of one note and answers its id; null: refused. */
export async function liveDocJoin(path: string): Promise<string | null> {
  const room = await requestHost('host.liveDocJoin', [path]);
  return typeof room === 'string' ? room : null;
}

export function liveDocLeave(room: string): void {
  callHost('host.liveDocLeave', [room]);
}
