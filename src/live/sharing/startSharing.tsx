/*
 * Adds sharing to the app by registering menu entries and two note parts. Both parts draw the same
 * control under opposite conditions, so a path gets it in one slot or the other, depending on
 * whether it is shared.
 */
import { registerFileMenuItems } from '../../components/fileMenus/addedItems';
import { type NotePartProps, registerNotePart } from '../../components/notePane/noteParts';
import { isShared } from '../../state/sharing/sharedFolders';
import { ShareControl } from './ShareControl';
import { declineKeyPrompts } from './sharingKey';
import { publishItems, sharingItems } from './sharingMenuItems';

function ShareAmongActions({ path }: NotePartProps) {
  return isShared(path) ? null : <ShareControl path={path} />;
}

function ShareBehindPeople({ path }: NotePartProps) {
  return isShared(path) ? <ShareControl path={path} /> : null;
}

/** Puts sharing into menus and headers. Runs after presence: on a shared page the button stands behind the people. */
export function startSharing(): void {
  // Keeps requireSharingKey from leaving its caller waiting, since a pending request is answered
  // with false.
  declineKeyPrompts();
  registerFileMenuItems('publish', publishItems);
  registerFileMenuItems('sharing', sharingItems);
  registerNotePart({ slot: 'headerActions', Part: ShareAmongActions });
  registerNotePart({ slot: 'headerBar', Part: ShareBehindPeople });
}
