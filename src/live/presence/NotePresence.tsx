import type { ComponentChildren } from 'preact';
import { type NotePartProps, registerNotePart } from '../../components/notePane/noteParts';
import { userHue } from '../../shared/text/textHues';
import { isShared } from '../../state/sharing/sharedFolders';
import { following, stopFollowing } from './follow';
import { liveRooms, roomFor } from './liveRooms';
import { PresenceStack } from './PresenceStack';
import { memberEmail, peopleInFolder, peopleOnNote } from './presentPeople';

interface NotePresenceProps {
  readonly path: string;
  readonly isDir: boolean;
  readonly follow?: boolean;
  readonly children?: ComponentChildren;
}

/** The people on a note, or anywhere in a folder. */
function NotePresence({ path, isDir, follow = true, children }: NotePresenceProps) {
  return (
    <div class="orvu-note-presence">
      <PresenceStack people={isDir ? peopleInFolder(path) : peopleOnNote(path)} follow={follow} />
      {children}
    </div>
  );
}

/** Tells who is followed. Pressing it ends that. */
function FollowPill() {
  const followed = following.value;
  if (!followed) return null;
  const { account_id: id, name } = followed;
  return (
    <button type="button" class="orvu-follow-pill" style={{ '--orvu-presence-h': userHue(id) }} onClick={stopFollowing}>
      Following {name || memberEmail(id)}
      <span class="orvu-follow-key"> · Esc</span>
    </button>
  );
}

function PeopleAboveText({ path, isDir }: NotePartProps) {
  if (!roomFor(path, liveRooms.value)) return null;
  return (
    <div class="orvu-note-top">
      <NotePresence path={path} isDir={isDir} follow={false} />
    </div>
  );
}

function PeopleInHeader({ path, isDir }: NotePartProps) {
  return isShared(path) ? <NotePresence path={path} isDir={isDir} /> : null;
}

function followedAttributes({ path, notePath }: NotePartProps): Record<string, string> {
  const followed = following.value;
  if (!followed || (followed.opened !== path && followed.opened !== notePath)) return {};
  return { 'data-following': 'true', style: `--orvu-presence-h: ${userHue(followed.account_id)}` };
}

function PillOnFollowedPage(page: NotePartProps) {
  return 'data-following' in followedAttributes(page) ? <FollowPill /> : null;
}

/** Puts people and the mark of following on note pages. */
export function startNotePresence(): void {
  registerNotePart({ slot: 'aboveText', Part: PeopleAboveText });
  registerNotePart({ slot: 'headerBar', Part: PeopleInHeader });
  registerNotePart({ slot: 'scroller', Part: PillOnFollowedPage, attributes: followedAttributes });
}
