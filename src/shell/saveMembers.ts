import { sendHostEvent } from '../bridge/hostCall';
import { errorText } from '../bridge/hostErrors';
import { flushCanvasCameras } from '../canvas/boardCameras';
import { flushBoards } from '../canvas/store/flushBoards';
import { flushEditor } from '../editor/autosave/autosave';
import { keepMine } from '../editor/autosave/keepMine';
import { saveOtherEditors, sessionOf } from '../editor/autosave/openSessions';
import { saveUnsavedTexts } from '../editor/autosave/unsavedTexts';
import { currentEditorView } from '../editor/currentEditor';
import { finishOpenField } from '../shared/controls/finishOpenField';
import { onPageLeaving } from '../shared/onPageLeaving';
import { pendingWrites } from '../shared/pendingWrites';
import { flushExplorerLayout } from '../state/explorer/explorerLayout';
import { activeLeaf, patchLeaf } from '../state/leaves';
import { flushPreferencePatch } from '../state/settings/preferenceFiles';
import { flushUserState } from '../state/userState';
import { flushWorkspaceState } from '../state/workspaceState';

/**
 * Writes everything that waits to be written, and tells how it went with the open text; "failed" also while the disk refuses
 * that of another file, which would be lost with the page. `files` are those that it refuses. Whoever is typing goes on: what
 * stands in a field is stored when that is left.
 */
export function flush(): string {
  writePendingState();
  flushBoards();
  const view = currentEditorView();
  const result = view ? flushEditor(view) : { status: 'detached' };
  const own = view && 'message' in result ? sessionOf(view)?.path : undefined;
  const files = [own ?? [], ...saveOtherEditors(view), ...saveUnsavedTexts()].flat();
  // After "merged" the host calls again.
  if (files.length === 0 || result.status === 'merged') return JSON.stringify(result);
  const message = 'message' in result ? result.message : `${files[0]} could not be saved`;
  return JSON.stringify({ status: 'failed', message, files });
}

/** Called for "Keep mine" after a conflict: the open text goes over the file. */
export function resume(): void {
  const view = currentEditorView();
  if (!view) return;
  try {
    keepMine(view);
  } catch (error) {
    sendHostEvent('error', { message: errorText(error) });
  }
}

/** Switches the open leaf between writing and reading. */
export function setEditable(editable: boolean): void {
  const leaf = activeLeaf.peek();
  if (leaf) patchLeaf(leaf.id, { mode: editable ? 'live' : 'read' });
}

/** Mail drafts, settings and states are written a moment after they change. */
function writePendingState(): void {
  pendingWrites.deliver();
  flushPreferencePatch();
  flushExplorerLayout();
  flushUserState();
  flushCanvasCameras();
  flushWorkspaceState();
}

/** A page that is hidden may never come back. Open texts and boards see to themselves. */
export function startSavingOnLeave(): void {
  onPageLeaving(() => {
    finishOpenField();
    writePendingState();
  });
}
