import { computed, effect, untracked } from '@preact/signals';
import { sendHostEventText } from '../../bridge/hostCall';
import { type LiveEvent, subscribeLiveEvents } from '../../bridge/liveEvents';
import type { PageEvents } from '../../bridge/records/page';
import { isText } from '../../shared/recordRules';
import { stopAll } from '../../shared/stopAll';
import { userHue } from '../../shared/text/textHues';
import { account } from '../../state/account';
import { spaces } from '../../state/sharing/sharedFolders';
import { applyFollowAction, following, stopFollowing } from './follow';
import { isFilePrefix, liveRooms, liveState } from './liveRooms';
import {
  announcePresence,
  presenceEditing,
  presenceIdle,
  presenceOpenedAt,
  presencePath,
  presenceShare,
  reloadLiveRooms,
} from './ownPresence';
import { parsePresenceFrame } from './presenceFrames';
import { presenceByRoom, prunePresence, withoutPresenceRecord, withPresenceRecord } from './presenceStore';
import { presencePeople } from './presentPeople';
import { watchActivity } from './watchActivity';

/** Follows the connection and the rooms of shared folders. Those of single notes, with a ":" in their id, are not its own. */
function handlePresenceEvent(event: LiveEvent): void {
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

const sweepMs = 5000;
const heartbeatMs = 15_000;

/** Tells the others where the user is, and keeps track of where they are. Answers what stops that. */
export function startPresence(): () => void {
  return stopAll([
    subscribeLiveEvents(handlePresenceEvent),
    watchRooms(),
    watchActivity(),
    announceChanges(),
    watchFollowing(),
    startSweep(),
    sendPeopleToHost(),
  ]);
}

/** The host may name the rooms before the tree is read: a shared folder looks like a file until then. */
function watchRooms(): () => void {
  const isOutdated = computed(() => liveRooms.value.some(({ prefix, file }) => file !== isFilePrefix(prefix)));
  return stopAll([
    spaces.subscribe(() => void reloadLiveRooms()),
    isOutdated.subscribe((outdated) => {
      if (outdated) void reloadLiveRooms();
    }),
  ]);
}

function announceChanges(): () => void {
  return effect(() => {
    for (const input of [presenceEditing, presenceIdle, presenceShare, account]) void input.value;
    if (presencePath.value !== null) presenceOpenedAt.value = Date.now();
    untracked(() => announcePresence(false));
  });
}

function watchFollowing(): () => void {
  const onKey = ({ key }: KeyboardEvent) => {
    if (key === 'Escape') stopFollowing();
  };
  addEventListener('keydown', onKey);
  return stopAll([
    () => removeEventListener('keydown', onKey),
    // Between two notes nothing is open for a moment, and that is no turning away.
    presencePath.subscribe(() =>
      queueMicrotask(() => applyFollowAction({ kind: 'navigated', path: presencePath.peek() })),
    ),
    effect(() => {
      const followed = following.value;
      if (!followed) return;
      const person = presencePeople.value.find(({ account_id }) => account_id === followed.account_id);
      untracked(() => applyFollowAction(person ? { kind: 'peer', local: person.local } : { kind: 'stop' }));
    }),
  ]);
}

/** Forgets those who have gone silent, and keeps the others from forgetting the user. Without a room there is nobody. */
function startSweep(): () => void {
  let lastForcedAnnounce = 0;
  const sweep = () => {
    const now = Date.now();
    presenceByRoom.value = prunePresence(presenceByRoom.peek(), now);
    if (now - lastForcedAnnounce < heartbeatMs) return;
    lastForcedAnnounce = now;
    announcePresence(true);
  };
  const hasRooms = computed(() => liveRooms.value.length > 0);
  return effect(() => {
    if (!hasRooms.value) return undefined;
    const timer = setInterval(sweep, sweepMs);
    return () => clearInterval(timer);
  });
}

function sendPeopleToHost(): () => void {
  const eventText = computed(() => {
    const people = presencePeople.value.map(({ account_id: id, name, local: path, mode, idle }) => {
      return { id, name, path, mode, idle, hue: userHue(id) };
    });
    return JSON.stringify({ people } satisfies PageEvents['presence']);
  });
  return eventText.subscribe((text) => sendHostEventText('presence', text));
}
