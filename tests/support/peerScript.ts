/** The script of a frame that `openPeer` makes: the whole page, with co-editing loaded ahead since its clock stands still. */
import { currentEditorView } from '../../src/editor/currentEditor';
import { mountNoteEditor } from '../../src/editor/noteEditor/mountNoteEditor';
import { startFollowing } from '../../src/live/presence/follow';
import { presencePeople } from '../../src/live/presence/presentPeople';
import { orvuContent } from '../../src/shell/orvuContent';
import * as layout from '../../src/state/explorer/layoutEntries';
import { renamePath } from '../../src/state/files/moveFiles';
import { patchPreferences, preferences } from '../../src/state/settings/preferences';
import { patchUserState, userState } from '../../src/state/userState';

const insides = {
  orvuContent,
  currentEditorView,
  mountNoteEditor,
  startFollowing,
  presencePeople,
  renamePath,
  layout,
  patchPreferences,
  preferences,
  patchUserState,
  userState,
};

export type PeerInsides = typeof insides;

await import('../../src/live/coedit/CoeditSession');
dispatchEvent(new CustomEvent('peerloaded', { detail: insides }));
