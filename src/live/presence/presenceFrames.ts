import { parseJson } from '../../shared/parseJson';
import { isFiniteNumber, isPlainObject, isText } from '../../shared/recordRules';

/** What a person tells the room of a shared folder. The keys are sent in this order. */
export interface PresenceRecord {
  readonly account_id: string;
  readonly name: string;
  /** What they have open, as a path inside the shared folder. */
  readonly path: string | null;
  readonly openedAt: number;
  readonly mode: 'editing' | 'viewing';
  readonly idle: boolean;
  readonly ts: number;
}

const presenceMarker = 1;
const nameLimit = 128;

export function encodePresenceFrame(record: PresenceRecord): Uint8Array {
  return Uint8Array.of(presenceMarker, ...new TextEncoder().encode(JSON.stringify(record)));
}

/** Takes any bytes. Null unless they hold a record with an account. */
export function parsePresenceFrame(frame: Uint8Array): PresenceRecord | null {
  const sent = frame[0] === presenceMarker ? parseJson(new TextDecoder().decode(frame.subarray(1))) : null;
  if (!isPlainObject(sent)) return null;
  const { account_id, name, path, openedAt, mode, idle, ts } = sent;
  if (!isText(account_id) || account_id === '') return null;
  return {
    account_id,
    name: isText(name) ? name.slice(0, nameLimit) : '',
    path: isText(path) && path !== '' && !path.split('/').includes('..') ? path : null,
    openedAt: isFiniteNumber(openedAt) ? openedAt : 0,
    mode: mode === 'editing' ? 'editing' : 'viewing',
    idle: idle === true,
    ts: isFiniteNumber(ts) ? ts : 0,
  };
}
