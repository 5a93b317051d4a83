import type { CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { vaultStore } from '../../bridge/vaultStore';
import { filePathSet, refreshTree } from '../../bridge/vaultTree';
import { dirName } from '../../shared/pathParts';
import { text } from '../../shared/recordRules';
import { fileStemFromText } from '../../shared/text/fileTitles';
import { answerOrToast } from '../../shared/toast/toast';
import { uniquePath, writeIfMissing, writeNewFile } from '../../state/files/newFile';
import { formatCanvasText } from '../document/canvasText';
import {
  addCanvasItems,
  deleteCanvasItems,
  newCanvasId,
  patchNodes,
  styleAttributesPatch,
} from '../document/editCanvas';
import { canvasIds, placedNode } from '../document/readCanvas';
import { inflateRect } from '../geometry/rects';
import { strokeBounds } from '../ink/strokes';
import type { BoardSession } from '../session';
import type { UndoEffects } from '../store/UndoHistory';
import { extractSubBoard } from '../subBoard';
import { editBoard, selectNodes } from './editBoard';
import { finishCardEditing } from './tools';

const portalMargin = 50;

/** Null, after a toast, when the work fails. */
function changeFile<Result>(failed: string, path: string, work: () => Result): Result | null {
  return answerOrToast(`${failed} ${path}`, () => {
    const result = work();
    refreshTree();
    return result;
  });
}

/** For a step that made a file. Undo leaves a file that was edited since, and redo never writes over one. */
function fileUndoEffects(path: string, text: string): UndoEffects {
  return {
    undo: () =>
      changeFile('Could not remove', path, () => {
        const vault = vaultStore();
        if (vault.exists(path) && vault.readText(path) === text) vault.trash(path);
      }),
    redo: () => changeFile('Could not recreate', path, () => writeIfMissing(path, text)),
  };
}

/** Writes a new file beside the board. Null when that fails, or the board couldn't take the step that shows the file. */
function createBeside(session: BoardSession, stem: string, extension: string, content: () => string) {
  if (session.readOnly.peek() || session.store.status.peek().kind !== 'ready') return null;
  const folder = dirName(session.path);
  return changeFile('Could not create', uniquePath(folder, stem, extension, filePathSet.peek()), () => {
    const text = content();
    const path = writeNewFile(folder, stem, extension, text);
    return { path, effects: fileUndoEffects(path, text) };
  });
}

/** Moves the selection into a new board, and shows that in its place. */
export function encapsulateSelection(session: BoardSession): void {
  finishCardEditing(session);
  const doc = session.store.doc.peek();
  const id = newCanvasId(canvasIds(doc));
  const cut = extractSubBoard(doc, session.store.selection.peek(), strokeBounds, id);
  if (!cut) return;
  const [first] = cut.sub.nodes.filter(({ type }) => type === 'text').sort((a, b) => a.y - b.y || a.x - b.x);
  const stem = fileStemFromText(text(first?.text, ''), 'Canvas');
  const file = createBeside(session, stem, '.canvas', () => formatCanvasText(cut.sub));
  if (!file) return;
  const portal: CanvasNodeRecord = {
    id,
    type: 'file',
    file: file.path,
    portal: true,
    ...inflateRect(cut.bbox, portalMargin),
    ...(cut.crossing.length > 0 && { interdimensionalEdges: cut.crossing }),
  };
  const replace = (outer: CanvasFile) => addCanvasItems(deleteCanvasItems(outer, cut.ids), [portal]);
  if (editBoard(session, 'Encapsulate selection', replace, { effects: file.effects })) selectNodes(session, [id]);
}

/** Moves the text of a card into a new note, which the card then shows. Answers the note's path. */
export function convertCardToNote(session: BoardSession, id: string): string | null {
  finishCardEditing(session);
  const card = placedNode(session.store.doc.peek(), id);
  if (card?.type !== 'text') return null;
  const markdown = text(card.text, '');
  const file = createBeside(session, fileStemFromText(markdown, 'Card'), '.md', () => markdown);
  if (!file) return null;
  const patch = {
    type: 'file',
    text: undefined,
    file: file.path,
    dynamicHeight: undefined,
    ...styleAttributesPatch(card, { shape: undefined, textAlign: undefined }),
  } as const;
  editBoard(session, 'Convert to file', (doc) => patchNodes(doc, { [id]: patch }), { effects: file.effects });
  return file.path;
}
