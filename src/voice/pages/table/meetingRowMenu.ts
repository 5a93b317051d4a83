/*
 * Builds the menu for one meeting out of its record. The entries carry only the path into the
 * commands they run. What is disabled is settled when the menu is built: a summary needs the type
 * 'meeting', and deleting the recording needs `audio`, so a changed record needs a new menu.
 */
import { moveToItem } from '../../../components/fileMenus/sharedEntries';
import type { MenuEntry } from '../../../shared/menu/menuState';
import { deleteMeeting, deleteRecording } from '../../commands/deleteMeeting';
import { regenerateSummary } from '../../commands/transcribe';
import { renameMeeting } from '../../meeting/renameMeeting';
import type { MeetingRecord } from '../../meetingIndex/meetingRecord';

export function meetingRowMenu({ path, type, audio }: MeetingRecord): MenuEntry[] {
  return [
    { label: 'Rename', icon: 'pencil', run: () => renameMeeting(path) },
    moveToItem(path),
    { label: 'Regenerate summary', icon: 'sparkles', disabled: type !== 'meeting', run: () => regenerateSummary(path) },
    'sep',
    { label: 'Delete recording, keep notes', icon: 'trash-2', disabled: !audio, run: () => deleteRecording(path) },
    { label: 'Delete', icon: 'trash-2', danger: true, run: () => deleteMeeting(path) },
  ];
}
