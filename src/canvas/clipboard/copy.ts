import { isTypingTarget } from '../../shared/keyboard';
import { editBoard } from '../commands/editBoard';
import { deleteCanvasItems } from '../document/editCanvas';
import type { BoardSession } from '../session';
import {
  boardClipboardType,
  type CanvasClipboard,
  clipboardPayloadOf,
  parseClipboardPayload,
  serialiseClipboardPayload,
} from './payload';

let lastBoardCopy: { readonly plain: string; readonly payload: CanvasClipboard } | null = null;

/** The last copy of any board, ink included, when this is its plain text. */
export function lastCopyWithText(plain: string): CanvasClipboard | null {
  return lastBoardCopy?.plain === plain ? lastBoardCopy.payload : null;
}

/** The data of a clipboard event, unless the event belongs to a text that is being typed. */
export function boardClipboardData(session: BoardSession, event: ClipboardEvent): DataTransfer | null {
  return session.editing.peek() !== null || isTypingTarget(event.target) ? null : event.clipboardData;
}

/** Handles "copy" and "cut". False when the event is left to the page. */
export function copyBoardSelection(session: BoardSession, event: ClipboardEvent, cut: boolean): boolean {
  const data = boardClipboardData(session, event);
  const payload = data && clipboardPayloadOf(session);
  if (!data || !payload) return false;
  const { plain, board } = serialiseClipboardPayload(payload);
  data.setData('text/plain', plain);
  data.setData(boardClipboardType, board);
  event.preventDefault();
  lastBoardCopy = { plain, payload: parseClipboardPayload(board) ?? payload };
  if (!cut) return true;

  const { edges, strokes } = session.store.selection.peek();
  const ids = [...payload.nodes.map(({ id }) => id), ...edges, ...strokes];
  if (editBoard(session, 'Cut', (doc) => deleteCanvasItems(doc, ids))) session.store.clearSelection();
  return true;
}
