import { addNoteExtension } from '../../editor/noteEditor/noteExtensions';
import { membershipOf, startSessions } from './sessions';

/** Called once by the start-up list. */
export function startCoediting(): void {
  startSessions();
  addNoteExtension(membershipOf, { inEmbeds: false });
}
