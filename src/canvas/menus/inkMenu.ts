/*
 * Builds the menu for the selected ink strokes, whose ids are taken once and handed to the
 * conversion and transcription commands. Colour and deletion come from the entries shared with the
 * other menus.
 */
import type { MenuEntry } from '../../shared/menu/menuState';
import { transcribeInk } from '../agent/askAgent';
import { convertInkToImage, snapStrokeToShape } from '../ink/inkCommands';
import { selectedItems } from '../selectedItems';
import type { BoardSession } from '../session';
import { colourEntry, deleteEntries, shownEntries } from './styleMenus';

/** The menu of the selected strokes; empty without any, and where the board can't be edited. */
export function inkMenu(session: BoardSession): MenuEntry[] {
  const ids = selectedItems(session.store).strokes.map(({ id }) => id);
  const [first] = ids;
  // `first` is undefined exactly when no stroke is selected. Past this line it is a plain string,
  // as snapping needs.
  if (first === undefined || session.readOnly.value) return [];
  return shownEntries(
    colourEntry(session, 'strokes'),
    { label: 'Convert to image card', icon: 'image', run: () => convertInkToImage(session, ids) },
    ids.length === 1 && { label: 'Snap to shape', icon: 'wand-sparkles', run: () => snapStrokeToShape(session, first) },
    { label: 'Transcribe with agent', icon: 'message-square-plus', run: () => void transcribeInk(session, ids) },
    ...deleteEntries(session),
  );
}
