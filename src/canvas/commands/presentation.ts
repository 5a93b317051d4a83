import { batch, effect, untracked } from '@preact/signals';
import type { CanvasFile } from '../../bridge/records/boards';
import { isPlainObject, text } from '../../shared/recordRules';
import { toast } from '../../shared/toast/toast';
import { maxZoom } from '../camera';
import { patchCanvasMetadata, patchNodes } from '../document/editCanvas';
import { canvasEdgeIndex, canvasNodeIndex, placedNode, placedNodes, startNodeId } from '../document/readCanvas';
import { focusBoard } from '../input/focusBoard';
import { displayRect } from '../scene/boardScene';
import type { BoardSession, BoardTool } from '../session';
import { editBoard } from './editBoard';
import { closeSearch } from './search';
import { finishCardEditing, setBoardTool } from './tools';
import { fitMargin } from './zoom';

const slideFlightMs = 500;

const presentationCleanups = new WeakMap<BoardSession, () => void>();
const toolsBeforeLaser = new WeakMap<BoardSession, BoardTool>();

/** The card that the board names, else the only selected one, else the topmost. */
function startSlideOf(doc: CanvasFile, selectedIds: Iterable<string>): string | null {
  const selected = [...selectedIds];
  const chosen = [startNodeId(doc), selected.length === 1 ? selected[0] : undefined].find(
    (id) => id !== undefined && placedNode(doc, id),
  );
  return chosen ?? placedNodes(doc).toSorted((a, b) => a.y - b.y || a.x - b.x)[0]?.id ?? null;
}

/** Follows an edge of the last slide: labelled ones first, by label. Each return to a card takes its next edge. */
export function nextSlide(doc: CanvasFile, visited: readonly string[]): string | null {
  const current = visited.at(-1);
  const outgoing = [...canvasEdgeIndex(doc).values()]
    .filter(({ fromNode, toNode }) => fromNode === current && placedNode(doc, toNode))
    .map(({ label, toNode }) => ({ label: text(label, ''), toNode }))
    .sort((a, b) => Number(a.label === '') - Number(b.label === '') || a.label.localeCompare(b.label));
  const visits = visited.filter((id) => id === current).length;
  return outgoing[(visits - 1) % outgoing.length]?.toNode ?? null;
}

function showSlide({ camera, store }: BoardSession, id: string | undefined): void {
  const node = id === undefined ? undefined : placedNode(store.doc.peek(), id);
  if (node) camera.animateTo(camera.fitted(displayRect(node), fitMargin, maxZoom), slideFlightMs);
}

/** Asks for the whole screen; leaving it ends the presentation. Answers the function that gives it back. */
function takeFullScreen(session: BoardSession): () => void {
  const { root } = session;
  const isFullScreen = () => root !== null && document.fullscreenElement === root;
  const leave = () => {
    if (isFullScreen()) document.exitFullscreen().catch(() => {});
  };
  let wasFullScreen = false;
  const onChange = () => {
    if (isFullScreen()) wasFullScreen = true;
    else if (wasFullScreen) endPresentation(session);
  };
  document.addEventListener('fullscreenchange', onChange);
  // Some web views have no full screen. Others may grant it when the presentation is over already.
  root?.requestFullscreen?.().then(
    () => session.presentation.peek() ?? leave(),
    () => {},
  );
  return () => {
    document.removeEventListener('fullscreenchange', onChange);
    leave();
  };
}

/** Shows the board card by card. It is read-only until `endPresentation`. */
export function startPresentation(session: BoardSession): void {
  const { camera, presentation, store, tool } = session;
  if (presentation.peek() || session.mode.peek() === 'embed') return;
  const start = startSlideOf(store.doc.peek(), store.selection.peek().nodes);
  if (start === null) {
    toast('Nothing to present: the canvas is empty');
    return;
  }
  batch(() => {
    finishCardEditing(session);
    presentation.value = { visited: [start], camera: camera.view.peek(), tool: tool.peek() };
    tool.value = 'select';
    closeSearch(session);
    store.clearSelection();
  });
  const stopFollowing = effect(() => {
    camera.size.value;
    const slide = presentation.value?.visited.at(-1);
    untracked(() => showSlide(session, slide));
  });
  const leaveFullScreen = takeFullScreen(session);
  presentationCleanups.set(session, () => {
    stopFollowing();
    leaveFullScreen();
  });
}

/** Brings back the view and the tool from before. */
export function endPresentation(session: BoardSession): void {
  const before = session.presentation.peek();
  if (!before) return;
  presentationCleanups.get(session)?.();
  presentationCleanups.delete(session);
  batch(() => {
    session.presentation.value = null;
    session.laser.value = [];
    session.tool.value = before.tool;
    session.camera.stop();
    session.camera.set(before.camera);
  });
  focusBoard(session);
}

/** Shows the next slide, or the one before. Where no edge leads on, the present one is shown again. */
export function stepSlide(session: BoardSession, step: 1 | -1): void {
  const state = session.presentation.peek();
  if (!state) return;
  const { visited } = state;
  if (step < 0) {
    if (visited.length > 1) session.presentation.value = { ...state, visited: visited.slice(0, -1) };
    return;
  }
  const next = nextSlide(session.store.doc.peek(), visited);
  if (next === null) showSlide(session, visited.at(-1));
  else session.presentation.value = { ...state, visited: [...visited, next] };
}

/** Sets the first slide; null clears it. The marks that older files keep on the cards go. */
export function setStartSlide(session: BoardSession, id: string | null): void {
  const startNode = id ?? undefined;
  editBoard(session, id === null ? 'Clear start slide' : 'Set start slide', (doc) => {
    const marked = [...canvasNodeIndex(doc).values()].filter(({ isStartNode }) => isStartNode !== undefined);
    const unmarked = patchNodes(doc, new Map(marked.map((node) => [node.id, { isStartNode: undefined }])));
    const stored = isPlainObject(doc.metadata) ? doc.metadata.startNode : undefined;
    return stored === startNode ? unmarked : patchCanvasMetadata(unmarked, { startNode });
  });
}

/** Takes the laser pointer, or goes back to the tool from before it. */
export function toggleLaser(session: BoardSession): void {
  const tool = session.tool.peek();
  if (tool === 'laser') {
    setBoardTool(session, toolsBeforeLaser.get(session) ?? 'select');
    session.laser.value = [];
  } else {
    toolsBeforeLaser.set(session, tool);
    setBoardTool(session, 'laser');
  }
}
