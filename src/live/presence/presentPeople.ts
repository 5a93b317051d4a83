import { computed } from '@preact/signals';
import { remoteSpaces } from '../../state/sharing/sharedFolders';
import { type LiveRoom, liveRooms, vaultPathFromSpace } from './liveRooms';
import { ownAccountId } from './ownPresence';
import type { PresenceRecord } from './presenceFrames';
import { type PresenceMap, presenceByRoom, type StoredPresence } from './presenceStore';

/** Somebody else who is present. */
export interface Peer extends StoredPresence {
  /** What they have open, as a path of this vault. */
  readonly local: string | null;
}

type Presence = readonly [map: PresenceMap, rooms: readonly LiveRoom[], ownId: string | null];

/** One entry for each other account, those who came first in front. */
export function peersFromPresence(...[map, rooms, ownId, only]: [...Presence, only?: ReadonlySet<string>]): Peer[] {
  const peers = new Map<string, Peer>();
  for (const [id, records] of map) {
    const room = rooms.find((live) => live.room === id);
    if (!room || (only && !only.has(id))) continue;
    for (const record of records.values()) {
      const peer = { ...record, local: record.path === null ? null : vaultPathFromSpace(record.path, room) };
      if (peer.account_id !== ownId && tellsMore(peer, peers.get(peer.account_id))) peers.set(peer.account_id, peer);
    }
  }
  return [...peers.values()].sort((a, b) => a.openedAt - b.openedAt || a.account_id.localeCompare(b.account_id));
}

/** Of two devices of one person, the one that has something open counts, else the one heard last. */
function tellsMore(peer: Peer, kept: Peer | undefined): boolean {
  if (!kept) return true;
  return (peer.local === null) === (kept.local === null) ? peer.seen > kept.seen : peer.local !== null;
}

function peersInRoom(...[map, rooms, ownId, room]: [...Presence, room: string]): Peer[] {
  return peersFromPresence(map, rooms, ownId, new Set([room]));
}

function peersOnPath(...[map, rooms, ownId, path]: [...Presence, path: string]): Peer[] {
  return peersFromPresence(map, rooms, ownId).filter(({ local }) => local === path);
}

/** The folder "" is the whole vault. */
function peersUnderFolder(...[map, rooms, ownId, folder]: [...Presence, folder: string]): Peer[] {
  const start = folder === '' ? '' : `${folder}/`;
  return peersFromPresence(map, rooms, ownId).filter(({ local }) => local?.startsWith(start));
}

const currentPresence = (): Presence => [presenceByRoom.value, liveRooms.value, ownAccountId.value];

export const peopleOnNote = (path: string): Peer[] => peersOnPath(...currentPresence(), path);

export const peopleInFolder = (folder: string): Peer[] => peersUnderFolder(...currentPresence(), folder);

/** Everybody else in all rooms. Of somebody who is in several, the last room tells. */
export const presencePeople = computed((): readonly Peer[] => {
  const peers = liveRooms.value.flatMap(({ room }) => peersInRoom(...currentPresence(), room));
  return [...new Map(peers.map((peer) => [peer.account_id, peer])).values()];
});

export const anyonePresent = computed(() => presencePeople.value.length > 0);

/** What a person does, and since when. */
export function presenceStatusText(
  { idle, mode, openedAt }: Pick<PresenceRecord, 'idle' | 'mode' | 'openedAt'>,
  now: number,
): string {
  if (idle) return 'Idle';
  if (mode === 'editing') return 'Editing · now';
  const minutes = Math.floor((now - openedAt) / 60_000);
  if (minutes < 1) return 'Viewing · now';
  return minutes < 60 ? `Viewing · ${minutes}m` : `Viewing · ${Math.floor(minutes / 60)}h`;
}

/** The address of a member; "" for somebody who is in none of the account's shared folders. */
export function memberEmail(accountId: string): string {
  const members = remoteSpaces.value.flatMap((space) => space.members);
  return members.find((member) => member.account_id === accountId)?.email ?? '';
}
