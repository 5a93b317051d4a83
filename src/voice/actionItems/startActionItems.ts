import { untracked } from '@preact/signals';
import { addNoteExtension } from '../../editor/noteEditor/noteExtensions';
import { isMeetingPath } from '../meetingIndex/meetings';
import { actionItemsExtension } from './actionItemsExtension';

/** Gives the buttons to the editors of notes that are meetings when they open. */
export function startActionItems(): void {
  addNoteExtension((path) => (untracked(() => isMeetingPath(path)) ? actionItemsExtension() : []));
}
