import { userHue } from '../../shared/text/textHues';
import { account } from '../../state/account';
import { remoteSpace } from '../../state/sharing/sharedFolders';
import { liveRooms, roomFor } from '../presence/liveRooms';

/** What the others in a note's room know of a person. */
export interface AwarenessState {
  readonly name: string;
  readonly colorHue: number;
  readonly cursor: unknown;
}

/** The user as the others see them in this note, before the first caret is published. */
export function ownAwarenessState(path: string): AwarenessState {
  const me = account.peek();
  const members = remoteSpace(roomFor(path, liveRooms.peek())?.room ?? '')?.members;
  const member = members?.find(({ account_id }) => account_id === me?.account_id);
  const name = me?.display_name?.trim() || member?.display_name || me?.email?.split('@')[0] || '';
  return { name, colorHue: userHue(me?.account_id ?? ''), cursor: null };
}
