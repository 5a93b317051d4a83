import { errorText } from '../../bridge/hostErrors';
import { readMeta } from '../../bridge/indexLookups';
import { vaultPath } from '../../bridge/vaultTree';
import { toast, toastError } from '../../shared/toast/toast';
import { queueAgentPrompt } from '../../state/agentPrompts';
import { agentLabelOf } from '../../state/agentSessions';
import { findAgentTab, openAgentSession, openAgentTab } from '../../state/agentTabs';
import { desktopPanes } from '../../state/desktopPanes';
import { paneOfLeaf, panes } from '../../state/leaves';
import { openInSplit } from '../../state/navigate';
import { exportInkPng } from '../host/captures';
import { focusBoard } from '../input/focusBoard';
import type { BoardItemIds, BoardSession } from '../session';
import { agentRequestText } from './agentRequestText';

/** Opens the popover that takes a request about the selection. */
export function openAsk({ ask, mode, store }: BoardSession): void {
  if (mode.peek() === 'embed') return;
  const { nodes, edges, strokes } = store.selection.peek();
  ask.value = { nodes: [...nodes], edges: [...edges], strokes: [...strokes] };
}

export function closeBoardAsk(session: BoardSession): void {
  session.ask.value = null;
  focusBoard(session);
}

/** In a pane beside the board, which stays in sight. */
function openAgentTabForBoard(boardLeafId: string | null): string | null {
  const boardPaneId = paneOfLeaf(boardLeafId ?? '') ?? undefined;
  const pane = panes.peek().find(({ id }) => id !== boardPaneId)?.id ?? openInSplit(boardPaneId, 'right');
  const leafId = openAgentTab({ pane });
  if (leafId === null) toastError('Could not open an agent tab.');
  else desktopPanes.activateLeaf(boardPaneId, boardLeafId);
  return leafId;
}

/** Asks an agent about the board. True when the request was queued. A phone has none to take it, and a toast says so. */
export async function askAgent(session: BoardSession, target: BoardItemIds, request: string): Promise<boolean> {
  if (request.trim() === '') return false;
  const { path, store } = session;
  store.flush();
  const leafId = findAgentTab() ?? openAgentTabForBoard(session.leafId);
  const key = leafId === null ? null : await openAgentSession(leafId);
  if (key === null) {
    toastError('The agent did not start, so the request was not sent.');
    return false;
  }
  const text = agentRequestText({ path, hash: readMeta(path)?.hash ?? '', doc: store.doc.peek(), target, request });
  queueAgentPrompt(key, [{ type: 'text', text }]);
  toast(`Asked ${agentLabelOf(key) ?? 'the agent'}. Its changes will appear here for review.`);
  return true;
}

/** Asks the agent to read a picture of some handwriting. */
export async function transcribeInk(session: BoardSession, strokeIds: Iterable<string>): Promise<void> {
  const strokes = [...strokeIds];
  // An id comes from the file, and must not lead out of the folder.
  const name = strokes[0]?.replace(/[^\w-]/g, '_');
  if (name === undefined) return;
  let written: string;
  try {
    written = await exportInkPng(session, strokes, `.orvu/cache/ink-${name}.png`);
  } catch (error) {
    toastError(`Could not export the ink: ${errorText(error)}`);
    return;
  }
  const root = vaultPath();
  const picture = written.startsWith('/') || !root ? written : `${root}/${written}`;
  const request = `Transcribe the handwriting in \`${picture}\` into a text node placed right of the ink`;
  await askAgent(session, { nodes: [], edges: [], strokes }, request);
}
