import { batch, computed, signal } from '@preact/signals';
import { errorText } from '../../bridge/hostErrors';
import { liveSend, liveStatus } from '../../bridge/liveEvents';
import { account } from '../../state/account';
import { activeLeaf, activeNotePath } from '../../state/leaves';
import { preferences } from '../../state/settings/preferences';
import { isFilePrefix, type LiveRoom, liveRooms, liveState, pathInSpace } from './liveRooms';
import { encodePresenceFrame, type PresenceRecord } from './presenceFrames';
import { presenceByRoom, withoutRoom } from './presenceStore';

export const ownAccountId = computed(() => account.value?.account_id ?? null);

/** The note, table or folder that is open. */
export const presencePath = computed(() =>
  activeLeaf.value?.kind === 'folder' ? activeLeaf.value.target : activeNotePath.value,
);

/** Whether the user lets others see what is open. */
export const presenceShare = computed(() => preferences.value.presenceShare);

export const presenceIdle = signal(false);
export const presenceEditing = signal(false);

/** When the own record last changed while something was open. */
export const presenceOpenedAt = signal(Date.now());

/** By room, as JSON text without the time of sending. */
let lastSentPresence: ReadonlyMap<string, string> = new Map();

/** The time that the others know for this path; null unless it is the open one. */
export function ownOpenedAt(path: string): number | null {
  return path === presencePath.peek() ? presenceOpenedAt.peek() : null;
}

function ownPresenceRecord(room: LiveRoom): PresenceRecord {
  const path = presenceShare.peek() ? presencePath.peek() : null;
  return {
    account_id: ownAccountId.peek() ?? '',
    name: account.peek()?.display_name?.trim() ?? '',
    path: path === null ? null : pathInSpace(path, room),
    openedAt: presenceOpenedAt.peek(),
    mode: presenceEditing.peek() ? 'editing' : 'viewing',
    idle: presenceIdle.peek(),
    ts: Date.now(),
  };
}

/** Sends the own record to each room for which it has changed; with `force` to all. */
export function announcePresence(force: boolean): void {
  if (liveState.peek() !== 'open' || !account.peek()) return;
  const sent = new Map<string, string>();
  for (const room of liveRooms.peek()) {
    const record = ownPresenceRecord(room);
    const text = JSON.stringify({ ...record, ts: 0 });
    try {
      if (force || text !== lastSentPresence.get(room.room)) liveSend(room.room, encodePresenceFrame(record));
      sent.set(room.room, text);
    } catch (error) {
      console.warn(`orvu: could not send presence: ${errorText(error)}`);
    }
  }
  lastSentPresence = sent;
}

/** Asks the host for the connection and its rooms, and announces there. Without an answer all stays as it is. */
export async function reloadLiveRooms(): Promise<void> {
  const status = await liveStatus().catch(() => null);
  if (!status) return;
  const rooms = status.rooms.map(({ room, prefix }) => ({ room, prefix, file: isFilePrefix(prefix) }));
  const gone = [...presenceByRoom.peek().keys()].filter((known) => !rooms.some(({ room }) => room === known));
  batch(() => {
    liveState.value = status.state;
    presenceByRoom.value = gone.reduce(withoutRoom, presenceByRoom.peek());
    liveRooms.value = rooms;
  });
  announcePresence(true);
}
