/*
 * Opens a menu whose entries add something to the board at one shared point. That point is fixed
 * when the menu opens, so an entry chosen later still uses it even if the camera has moved by
 * then. Asking the agent is the exception: it gets the session alone.
 */
import { openMenu } from '../../shared/menu/menuState';
import { openAsk } from '../agent/askAgent';
import { pastePoint } from '../clipboard/paste';
import type { Point } from '../geometry/rects';
import type { BoardSession } from '../session';
import { cardShapeOptions } from '../styleOptions';
import { addGroup, addMediaFromVault, addNoteFromVault, addTextCard, promptWebLink } from './addCards';

const stickyColour = '3';

/** The menu of all that can be added, at a point; without one, where a paste would go. */
export function openQuickInsert(session: BoardSession, point?: Point | null): void {
  if (session.readOnly.peek()) return;
  const at = point ?? pastePoint(session);
  // The menu's position adds the offset of the board's element to the camera's screen coordinates:
  // with the element at left 200 and the point at x 50 inside it, the menu opens at x 250.
  const { left, top } = session.root?.getBoundingClientRect() ?? { left: 0, top: 0 };
  const { x, y } = session.camera.toScreen(at);
  const shapes = cardShapeOptions.map(({ label, value }) => ({
    label,
    run: () => addTextCard(session, at, { shape: value }),
  }));
  // This adds nothing by itself; it stores the point in `session.mermaid`.
  const askForDiagram = () => {
    session.mermaid.value = at;
  };
  openMenu({ x: left + x, y: top + y }, [
    { label: 'Text card', icon: 'sticky-note', run: () => addTextCard(session, at) },
    { label: 'Note from vault…', icon: 'file-text', run: () => addNoteFromVault(session, at) },
    { label: 'Media…', icon: 'image', run: () => addMediaFromVault(session, at) },
    { label: 'Web link…', icon: 'link', run: () => promptWebLink(session, at) },
    { label: 'Group', icon: 'square-dashed', run: () => addGroup(session, at) },
    { label: 'Sticky', icon: 'sticky-note', run: () => addTextCard(session, at, { color: stickyColour }) },
    { label: 'Shape', icon: 'diamond', items: shapes },
    'sep',
    { label: 'Mermaid…', icon: 'network', run: askForDiagram },
    { label: 'Ask agent…', icon: 'message-square-plus', run: () => openAsk(session) },
  ]);
}
