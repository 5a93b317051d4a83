/*
 * Decides which menu belongs to the spot that was pressed, and opens it there. The nearest
 * enclosing element with an item's attribute picks a builder from a table, and a press elsewhere
 * gets the board's own menu. The builders take no id but read the selection from the session, so
 * the item has to be selected before its builder runs. Two points travel along: the client point
 * places the menu, and the world point is where the board's menu puts what it adds.
 */
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { pasteFromClipboard } from '../clipboard/paste';
import { addGroup, addMediaFromVault, addNoteFromVault, addTextCard, promptWebLink } from '../commands/addCards';
import { startPresentation } from '../commands/presentation';
import { zoomToFit } from '../commands/zoom';
import { canvasNodeIndex } from '../document/readCanvas';
import type { Point } from '../geometry/rects';
import { toggleSelect } from '../gestures/select';
import { exportBoard } from '../host/captures';
import { layoutSelection, tidySelection } from '../host/runBoardOps';
import { selectAll } from '../selectedItems';
import type { BoardSession } from '../session';
import { layoutOptions } from '../styleOptions';
import { cardMenu } from './cardMenu';
import { edgeMenu } from './edgeMenu';
import { inkMenu } from './inkMenu';
import { shownEntries } from './styleMenus';

/**
 * `kind` names the set of the selection that holds the id, and groups share 'nodes' with the
 * cards. The first row whose attribute the element has wins, so order matters for an element with
 * two of them.
 */
const itemMenus = [
  { attribute: 'data-canvas-node', kind: 'nodes', build: cardMenu },
  { attribute: 'data-canvas-group', kind: 'nodes', build: cardMenu },
  { attribute: 'data-canvas-edge', kind: 'edges', build: edgeMenu },
  { attribute: 'data-canvas-stroke', kind: 'strokes', build: inkMenu },
] as const;

const exports = [
  { kind: 'png', label: 'PNG image' },
  { kind: 'svg', label: 'SVG image' },
  { kind: 'note', label: 'Note' },
] as const;

function addEntries(session: BoardSession, at: Point): MenuEntry[] {
  return [
    { label: 'Add card here', icon: 'sticky-note', run: () => addTextCard(session, at) },
    { label: 'Add note from vault…', icon: 'file-text', run: () => void addNoteFromVault(session, at) },
    { label: 'Add media…', icon: 'image', run: () => void addMediaFromVault(session, at) },
    { label: 'Add web page…', icon: 'globe', run: () => promptWebLink(session, at) },
    { label: 'Add group here', icon: 'group', run: () => addGroup(session, at) },
    'sep',
    { label: 'Paste', icon: 'clipboard', kbd: '⌘V', run: () => void pasteFromClipboard(session, at) },
  ];
}

/** The menu of the empty board. What it adds goes to the world point `at`. */
export function boardMenu(session: BoardSession, at: Point): MenuEntry[] {
  const isEditable = !session.readOnly.value;
  const layouts = layoutOptions.map(({ algo, label }) => ({ label, run: () => layoutSelection(session, algo) }));
  // On a read-only board the adding entries and "Auto layout" drop out, while selecting, zooming,
  // presenting and exporting stay.
  return shownEntries(
    ...(isEditable ? addEntries(session, at) : []),
    { label: 'Select all', kbd: '⌘A', run: () => selectAll(session.store) },
    { label: 'Zoom to fit', icon: 'scan', kbd: '⇧1', run: () => zoomToFit(session) },
    isEditable && {
      label: 'Auto layout',
      icon: 'network',
      items: [...layouts, 'sep', { label: 'Tidy up', run: () => tidySelection(session) }],
    },
    'sep',
    { label: 'Start presentation', icon: 'presentation', run: () => startPresentation(session) },
    {
      label: 'Export',
      items: exports.map(({ kind, label }) => ({ label, run: () => void exportBoard(session, kind) })),
    },
  );
}

/** Opens the menu of what `target` is part of. An item that isn't selected becomes the selection first. */
export function openBoardMenu(session: BoardSession, target: Element | null, client: Point, world: Point): void {
  const { store } = session;
  // `join()` puts commas between the selectors, so `closest` takes the nearest ancestor that
  // matches any of them.
  const element = target?.closest(itemMenus.map(({ attribute }) => `[${attribute}]`).join());
  const menu = itemMenus.find(({ attribute }) => element?.hasAttribute(attribute));
  const id = (menu && element?.getAttribute(menu.attribute)) ?? '';
  // A node element whose id the document doesn't hold is treated like the empty board. Edges and
  // strokes aren't checked this way.
  if (!menu || (menu.kind === 'nodes' && !canvasNodeIndex(store.doc.peek()).has(id))) {
    openMenu(client, () => boardMenu(session, world));
    return;
  }
  // An item that is already selected leaves the selection alone: with three cards selected, a menu
  // opened on one of them acts on all three.
  if (!store.selection.peek()[menu.kind].has(id)) toggleSelect(session, menu.kind, id, false);
  // Built once just to see whether there is anything to show, as `inkMenu` is empty on a read-only
  // board. The menu then gets the builder, not this list.
  if (menu.build(session).length > 0) openMenu(client, () => menu.build(session));
}
