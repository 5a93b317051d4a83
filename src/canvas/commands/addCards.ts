import type { CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { chooseFile, type FileNeed } from '../../state/fileChooser';
import { canvasSettings } from '../boardSettings';
import { addCanvasItems, newCanvasId, reorderNodes } from '../document/editCanvas';
import { canvasIds } from '../document/readCanvas';
import { type Point, type Rect, rectOf, type Size } from '../geometry/rects';
import { focusBoard } from '../input/focusBoard';
import type { BoardSession } from '../session';
import { editBoard, selectNodes } from './editBoard';
import { viewportCentre } from './zoom';

export const defaultCardSizes: Readonly<Record<CanvasNodeRecord['type'], Size>> = {
  text: { width: 260, height: 60 },
  file: { width: 400, height: 400 },
  link: { width: 400, height: 240 },
  group: { width: 400, height: 300 },
};

/** Between file cards that are placed together. */
const fileGridGap = 40;

const gridStep = 20;

export interface TextCardOptions {
  /** Instead of the default size around the point. */
  readonly rect?: Rect | null;
  readonly text?: string;
  readonly color?: string;
  readonly shape?: string;
  /** False leaves the card's editor closed. */
  readonly edit?: boolean;
}

/** A rectangle around a point, with its corner on the grid when cards snap to that. */
function centredRect({ width, height }: Size, { x, y }: Point): Rect {
  const step = canvasSettings.peek().snapGrid ? gridStep : 1;
  const snapped = (value: number) => Math.round(value / step) * step + 0;
  return { x: snapped(x - width / 2), y: snapped(y - height / 2), width, height };
}

/** Adds cards under fresh ids and selects them. Groups go behind all others. No ids when the step was refused. */
function addCards(session: BoardSession, label: string, cards: readonly Omit<CanvasNodeRecord, 'id'>[]): string[] {
  const taken = canvasIds(session.store.doc.peek());
  const nodes = cards.map((card) => ({ id: newCanvasId(taken), ...card }));
  const groupIds = nodes.filter(({ type }) => type === 'group').map(({ id }) => id);
  const add = (doc: CanvasFile) => reorderNodes(addCanvasItems(doc, nodes), groupIds, 'back');
  if (nodes.length === 0 || !editBoard(session, label, add)) return [];
  const ids = nodes.map(({ id }) => id);
  selectNodes(session, ids);
  return ids;
}

/** Answers the new card's id; null when the board can't be edited. So do the others below. */
export function addTextCard(session: BoardSession, at: Point, options: TextCardOptions = {}): string | null {
  const { rect, text = '', color, shape, edit = true } = options;
  const place = rectOf(rect ?? centredRect(defaultCardSizes.text, at));
  const look = { ...(color && { color }), ...(shape && { styleAttributes: { shape } }) };
  const [id = null] = addCards(session, 'Add card', [{ type: 'text', text, ...place, ...look }]);
  if (id && edit) session.editing.value = id;
  return id;
}

/** Places files in a block that is about square. The label gets an "s" for several. */
export function addFileCards(session: BoardSession, paths: readonly string[], at: Point, label = 'Add file'): string[] {
  const size = defaultCardSizes.file;
  const [pitchX, pitchY] = [size.width + fileGridGap, size.height + fileGridGap];
  const columns = Math.ceil(Math.sqrt(paths.length));
  const rows = Math.ceil(paths.length / columns);
  const block = centredRect({ width: columns * pitchX - fileGridGap, height: rows * pitchY - fileGridGap }, at);
  const cards = paths.map((file, index) => ({
    type: 'file' as const,
    file,
    x: block.x + (index % columns) * pitchX,
    y: block.y + Math.floor(index / columns) * pitchY,
    ...size,
  }));
  return addCards(session, paths.length > 1 ? `${label}s` : label, cards);
}

/** Opens the editor of its label. */
export function addGroup(session: BoardSession, at: Point, rect?: Rect | null): string | null {
  const place = rectOf(rect ?? centredRect(defaultCardSizes.group, at));
  const [id = null] = addCards(session, 'Add group', [{ type: 'group', ...place }]);
  if (id) session.labelEdit.value = { kind: 'group', id };
  return id;
}

export function addLinkCard(session: BoardSession, url: string, at: Point): string | null {
  return (
    addCards(session, 'Add web page', [{ type: 'link', url, ...centredRect(defaultCardSizes.link, at) }])[0] ?? null
  );
}

async function addChosenFile(session: BoardSession, need: FileNeed, label: string, at: Point): Promise<void> {
  const path = await chooseFile(need);
  if (path !== null) addFileCards(session, [path], at, label);
  focusBoard(session);
}

/** Asks for a file and places it; without a point, in the middle of the view. */
export function addNoteFromVault(session: BoardSession, at?: Point | null): Promise<void> {
  return addChosenFile(session, 'path', 'Add file', at ?? viewportCentre(session));
}

/** Asks for a picture and places it; without a point, in the middle of the view. */
export function addMediaFromVault(session: BoardSession, at?: Point | null): Promise<void> {
  return addChosenFile(session, 'image', 'Add media', at ?? viewportCentre(session));
}

/** Opens the prompt that asks for the address of a new link card. */
export function promptWebLink(session: BoardSession, at?: Point | null): void {
  if (!session.readOnly.peek()) session.prompt.value = { kind: 'url', at: at ?? viewportCentre(session) };
}
