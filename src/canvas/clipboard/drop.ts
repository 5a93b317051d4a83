import { filePathSet, folderPathSet, vaultFilePaths } from '../../bridge/vaultTree';
import { normaliseWebAddress } from '../../shared/text/webAddress';
import { toast } from '../../shared/toast/toast';
import { addFileCards, addLinkCard } from '../commands/addCards';
import type { Point } from '../geometry/rects';
import { type BoardSession, boardPoint } from '../session';
import { pasteText, storeAttachments } from './paste';

/** The most files that one dropped folder places. */
const folderDropLimit = 64;

const acceptedTypes = ['Files', 'text/plain', 'application/orvu-tab'];

function acceptsBoardDrag(data: DataTransfer | null): data is DataTransfer {
  return data !== null && acceptedTypes.some((type) => data.types.includes(type));
}

/** The files in a folder and its subfolders. A toast tells when there are more than may be placed. */
function folderFilesForDrop(folder: string): string[] {
  const files = vaultFilePaths.peek().filter((path) => path.startsWith(`${folder}/`));
  if (files.length > folderDropLimit) toast(`Placed the first ${folderDropLimit} of ${files.length} files`);
  return files.slice(0, folderDropLimit);
}

/** Takes the event for the board and answers its data; null when the board refuses the drag. */
function claimDrag(session: BoardSession, event: DragEvent): DataTransfer | null {
  if (session.readOnly.peek() || !acceptsBoardDrag(event.dataTransfer)) return null;
  event.preventDefault();
  event.stopPropagation();
  return event.dataTransfer;
}

/** Handles "dragover". */
export function allowBoardDrop(session: BoardSession, event: DragEvent): void {
  const data = claimDrag(session, event);
  if (data) data.dropEffect = data.effectAllowed === 'move' ? 'move' : 'copy';
}

function dropText(session: BoardSession, text: string, at: Point): void {
  const address = /\s/.test(text) ? null : normaliseWebAddress(text);
  if (folderPathSet.peek().has(text)) addFileCards(session, folderFilesForDrop(text), at);
  else if (filePathSet.peek().has(text)) addFileCards(session, [text], at);
  else if (address && /^https?:/i.test(address)) addLinkCard(session, address, at);
  else pasteText(session, text, at);
}

/** Handles "drop": files from outside, a path of the vault, a web address or any text. */
export function dropOnBoard(session: BoardSession, event: DragEvent): void {
  const data = claimDrag(session, event);
  if (!data) return;
  const at = session.camera.toWorld(boardPoint(session, event));
  if (data.files.length > 0) void storeAttachments([...data.files]).then((paths) => addFileCards(session, paths, at));
  else dropText(session, data.getData('text/plain').trim(), at);
}
