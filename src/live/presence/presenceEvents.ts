import type { LiveEvent } from '../../bridge/liveEvents';
import { isText } from '../../shared/recordRules';
import { liveState } from './liveRooms';
import { announcePresence, reloadLiveRooms } from './ownPresence';
import { parsePresenceFrame } from './presenceFrames';
import { presenceByRoom, withoutPresenceRecord, withPresenceRecord } from './presenceStore';

/** Follows the connection and the rooms of shared folders. Those of single notes, with a ":" in their id, are not its own. */
export function handlePresenceEvent(event: LiveEvent): void {
  const { type, state, room } = event;
  if (type === 'status') {
    liveState.value = isText(state) ? state : 'off';
    if (state === 'stopped') presenceByRoom.value = new Map();
    void reloadLiveRooms();
  } else if (room && !room.includes(':')) {
    handleRoomEvent(room, event);
  }
}

function handleRoomEvent(room: string, { type, self, conn, from, data }: LiveEvent): void {
  if (type === 'joined') {
    if (self) void reloadLiveRooms();
    else announcePresence(true);
  } else if (type === 'left' && conn) {
    presenceByRoom.value = withoutPresenceRecord(presenceByRoom.peek(), room, conn);
  } else if (type === 'eph' && from && data) {
    const record = parsePresenceFrame(data);
    if (record) presenceByRoom.value = withPresenceRecord(presenceByRoom.peek(), room, from, record, Date.now());
  }
}
