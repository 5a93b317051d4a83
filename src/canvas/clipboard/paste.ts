import { errorText } from '../../bridge/hostErrors';
import { toastError } from '../../shared/toast/toast';
import { imageTypeExtensions, saveDroppedFile, savePastedImage } from '../../state/files/attachments';
import { addFileCards, addLinkCard, addTextCard } from '../commands/addCards';
import { insertCopy } from '../commands/selection';
import { viewportCentre } from '../commands/zoom';
import { centreOf, type Point, rectContains } from '../geometry/rects';
import { insertMermaid } from '../host/runBoardOps';
import type { BoardSession } from '../session';
import { boardClipboardData, lastCopyWithText } from './copy';
import { boardClipboardType, type CanvasClipboard, parseClipboardPayload, payloadBounds } from './payload';

/** Where the pointer was last, while that is in view; else the middle of the view. */
export function pastePoint(session: BoardSession): Point {
  const pointer = session.pointer.peek();
  const isInView = pointer && rectContains(session.camera.viewport(), { ...pointer, width: 0, height: 0 });
  return isInView ? pointer : viewportCentre(session);
}

/** Adds copies with fresh ids around a point, and selects them. */
function pastePayload(session: BoardSession, payload: CanvasClipboard, at: Point): void {
  const bounds = payloadBounds(payload);
  const anchor = payload.center ?? (bounds ? centreOf(bounds) : at);
  insertCopy(session, 'Paste', payload, { x: at.x - anchor.x, y: at.y - anchor.y });
}

/** What a pasted text becomes. */
function classifyPastedText(text: string): 'empty' | 'url' | 'mermaid' | 'text' {
  const trimmed = text.trim();
  if (trimmed === '') return 'empty';
  if (/^https?:\/\/\S+$/i.test(trimmed)) return 'url';
  return /^(?:graph|flowchart)\s/i.test(trimmed) ? 'mermaid' : 'text';
}

export function pasteText(session: BoardSession, text: string, at: Point): void {
  const kind = classifyPastedText(text);
  if (kind === 'url') addLinkCard(session, text.trim(), at);
  else if (kind === 'mermaid') insertMermaid(session, text.trim(), at);
  else if (kind === 'text') addTextCard(session, at, { text: text.trimEnd(), edit: false });
}

/** Stores files in the vault and answers their paths. One that fails is left out, with a toast. */
export async function storeAttachments(files: readonly File[]): Promise<string[]> {
  const paths: string[] = [];
  for (const file of files) {
    try {
      paths.push(await (imageTypeExtensions.has(file.type) ? savePastedImage(file) : saveDroppedFile(file)));
    } catch (error) {
      toastError(`${file.name || 'A file'} was not added: ${errorText(error)}`);
    }
  }
  return paths;
}

async function pasteImages(session: BoardSession, images: readonly File[], at: Point): Promise<void> {
  addFileCards(session, await storeAttachments(images), at, 'Paste image');
}

/** Handles "paste": items of a board, else pictures, else text. */
export function pasteIntoBoard(session: BoardSession, event: ClipboardEvent): void {
  const data = session.readOnly.peek() ? null : boardClipboardData(session, event);
  if (!data) return;
  event.preventDefault();
  const at = pastePoint(session);
  const text = data.getData('text/plain');
  const payload = parseClipboardPayload(data.getData(boardClipboardType)) ?? parseClipboardPayload(text);
  const images = [...data.files].filter(({ type }) => imageTypeExtensions.has(type));
  if (payload) pastePayload(session, payload, at);
  else if (images.length > 0) void pasteImages(session, images, at);
  else pasteText(session, text, at);
}

/** The first picture on the clipboard, else its text. The host's clipboard, which the phone has, reads text only. */
async function readClipboard(): Promise<File | string> {
  const { clipboard } = navigator;
  if (typeof clipboard.read !== 'function') return clipboard.readText();
  const items = await clipboard.read();
  for (const item of items) {
    const type = item.types.find((offered) => imageTypeExtensions.has(offered));
    if (type) return new File([await item.getType(type)], `image.${imageTypeExtensions.get(type)}`, { type });
  }
  const text = await items.find(({ types }) => types.includes('text/plain'))?.getType('text/plain');
  return text?.text() ?? '';
}

/** "Paste" of a menu, which has no event to read from. */
export async function pasteFromClipboard(session: BoardSession, at: Point): Promise<void> {
  if (session.readOnly.peek()) return;
  let content: File | string;
  try {
    content = (await readClipboard()) ?? '';
  } catch {
    toastError('Could not reach the clipboard.');
    return;
  }
  if (content instanceof File) return pasteImages(session, [content], at);
  const payload = lastCopyWithText(content) ?? parseClipboardPayload(content);
  if (payload) pastePayload(session, payload, at);
  else pasteText(session, content, at);
}
