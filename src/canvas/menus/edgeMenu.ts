/*
 * Builds the menu for the selected edges. A single edge first gets entries for its label and for
 * going to the cards at its ends, and an editable board adds the style entries, which change all
 * selected edges together. The arrow submenu joins two settings: which ends carry an arrow, and
 * the shape of the arrowhead.
 */
import type { CanvasEdgeRecord } from '../../bridge/records/boards';
import type { MenuEntry } from '../../shared/menu/menuState';
import { selectNodes } from '../commands/editBoard';
import { openOrEditItem } from '../commands/selection';
import { ensureNodeVisible } from '../commands/zoom';
import { canvasNodeIndex } from '../document/readCanvas';
import { arrowEndOf, flipEdgeKeepingArrows, setArrowEnd } from '../flipEdges';
import { editSelection, selectedItems } from '../selectedItems';
import type { BoardSession } from '../session';
import { arrowheadOptions, edgeLineOptions, edgeRouteOptions } from '../styleOptions';
import { colourEntry, deleteEntries, shownEntries, styleMenu } from './styleMenus';

/**
 * `from` and `to` are the arrow ends at the source and at the target, so "End" puts an arrow at
 * the target alone.
 */
const endPairs = [
  { label: 'None', from: 'none', to: 'none' },
  { label: 'End', from: 'none', to: 'arrow' },
  { label: 'Start', from: 'arrow', to: 'none' },
  { label: 'Both', from: 'arrow', to: 'arrow' },
] as const;

function goToEdgeEnd(session: BoardSession, id: string): void {
  // An edge may name a card that the document doesn't hold. The selection then stays as it is.
  if (!canvasNodeIndex(session.store.doc.peek()).has(id)) return;
  selectNodes(session, [id]);
  ensureNodeVisible(session, id);
}

function singleEdgeEntries(session: BoardSession, { id, fromNode, toNode }: CanvasEdgeRecord): MenuEntry[] {
  return shownEntries(
    !session.readOnly.value && { label: 'Edit label', icon: 'pencil', run: () => openOrEditItem(session, id) },
    { label: 'Go to source', icon: 'arrow-left', run: () => goToEdgeEnd(session, fromNode) },
    { label: 'Go to target', icon: 'arrow-right', run: () => goToEdgeEnd(session, toNode) },
  );
}

function arrowMenu(session: BoardSession, edges: readonly CanvasEdgeRecord[]): MenuEntry[] {
  const ends = endPairs.map(({ label, from, to }) => {
    // Both ends go into one patch, so a choice replaces the whole pair: "Start" also takes away an
    // arrow at the target.
    const patch = { ...setArrowEnd('fromEnd', from), ...setArrowEnd('toEnd', to) };
    // Checked when all the edges have exactly this pair. If one edge has "End" and another "Both",
    // no entry is checked.
    const checked = edges.every((edge) => arrowEndOf(edge, 'fromEnd') === from && arrowEndOf(edge, 'toEnd') === to);
    return { label, radio: true, checked, run: () => editSelection(session, 'Arrows', { edges: () => patch }) };
  });
  const shapes = styleMenu(session, 'edges', 'arrow', arrowheadOptions, 'Arrowhead');
  return [{ heading: 'Ends' }, ...ends, 'sep', { heading: 'Shape' }, ...shapes];
}

/** The menu of the selected edges; empty without any. */
export function edgeMenu(session: BoardSession): MenuEntry[] {
  const { edges } = selectedItems(session.store);
  // `flatMap` over the one edge spares a check for undefined that indexing would need.
  const entries = edges.length === 1 ? edges.flatMap((edge) => singleEdgeEntries(session, edge)) : [];
  // A read-only board still lets a single edge lead to its ends, but several edges get an empty
  // list, for which `openBoardMenu` opens nothing.
  if (edges.length === 0 || session.readOnly.value) return entries;
  const flip = () => editSelection(session, 'Flip direction', { edges: flipEdgeKeepingArrows });
  return [
    ...entries,
    'sep',
    colourEntry(session, 'edges'),
    { label: 'Line', icon: 'spline', items: styleMenu(session, 'edges', 'path', edgeLineOptions, 'Line') },
    {
      label: 'Route',
      icon: 'route',
      items: styleMenu(session, 'edges', 'pathfindingMethod', edgeRouteOptions, 'Route'),
    },
    { label: 'Arrow', icon: 'arrow-right', items: arrowMenu(session, edges) },
    { label: 'Flip direction', icon: 'refresh-cw', run: flip },
    ...deleteEntries(session),
  ];
}
