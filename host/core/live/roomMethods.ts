import type { SharingCalls, SharingRequests } from '../../../src/bridge/records/sharing';
import { baseName } from '../../../src/shared/pathParts';
import { fromBase64 } from '../base64';
import { failure } from '../failures';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { checkedFilePath, isInside } from '../vaultPath';
import { membersOf, type Share } from './people';
import { Rooms } from './Rooms';

const messageLimit = 8192;

const isNoteRoom = (room: string) => room.includes(':');

/** Live rooms: one for each shared folder, and one for each note that is open in it. */
export function roomMethods({ vault, caller }: HostContext): MethodTable {
  const memberOf = membersOf(vault);
  const rooms = new Rooms();

  return {
    /** Also brings the page into the rooms of its folders, and out of those that it no longer shares. */
    'host.liveStatus': () => {
      const page = caller();
      const member = memberOf(page.person);
      const shared = (member?.shares ?? []).map(({ vault_id, prefix }) => ({ room: vault_id, prefix }));
      const joined = rooms.of(page);
      for (const left of joined) if (!shared.some(({ room }) => room === left.split(':')[0])) rooms.leave(page, left);
      for (const { room } of shared) if (!joined.includes(room)) rooms.join(page, room);
      return { state: member ? 'open' : 'off', rooms: shared };
    },

    'host.liveDocJoin': (path: string) => {
      const room = noteRoom(checkedFilePath(path), memberOf(caller().person)?.shares ?? []);
      if (room) rooms.join(caller(), room);
      return room;
    },

    'host.liveDocLeave': (room: string) => {
      if (isNoteRoom(room)) rooms.leave(caller(), room);
    },

    'host.liveSend': (room: string, data: string) => {
      if (fromBase64(data).length > messageLimit) throw failure(`a live message holds at most ${messageLimit} bytes`);
      rooms.send(caller(), room, data);
    },
  } satisfies Answers<SharingCalls, Pick<SharingRequests, 'host.liveStatus' | 'host.liveDocJoin'>>;
}

/** Null for a note that the person doesn't share. */
function noteRoom(path: string, shares: readonly Share[]): string | null {
  const share = shares.find(({ prefix }) => prefix === path || isInside(path, prefix));
  if (!share) return null;
  const { vault_id, prefix } = share;
  return `${vault_id}:${prefix === path ? baseName(path) : path.slice(prefix === '' ? 0 : prefix.length + 1)}`;
}
