import { openUrl } from '../../state/openUrl';
import { linkClickMods, openFileCard } from '../cardLinks';
import { copyBoardSelection } from '../clipboard/copy';
import { allowBoardDrop, dropOnBoard } from '../clipboard/drop';
import { pasteIntoBoard } from '../clipboard/paste';
import { addTextCard } from '../commands/addCards';
import { openOrEditItem } from '../commands/selection';
import { finishCardEditing } from '../commands/tools';
import { placedNode } from '../document/readCanvas';
import { openBoardMenu } from '../menus/boardMenus';
import { type BoardSession, boardPoint } from '../session';
import { boardHitTest, isCardHandle, openedItem } from './boardHitTest';
import { elementUnder, retargetDoubleClick, synthesiseTouchDoubleTap } from './doubleTap';
import { isInEditedCard } from './focusBoard';

/** Controls and text fields, and every board inside a note. */
function isLeftAlone({ mode }: BoardSession, { target }: Event): boolean {
  if (mode.peek() === 'embed') return true;
  return target instanceof Element && target.closest('[data-canvas-chrome], .cm-editor, input, textarea') !== null;
}

function worldPoint(session: BoardSession, event: MouseEvent) {
  return session.camera.toWorld(boardPoint(session, event));
}

/** Adds a card on empty board; opens or edits anything else. A link card sees to itself. */
function onBoardDoubleClick(session: BoardSession, event: MouseEvent): void {
  if (event.button !== 0 || isLeftAlone(session, event)) return;
  const hit = openedItem(event);
  const { kind, id } = hit;
  if (kind === 'empty' && session.tool.peek() === 'select') addTextCard(session, worldPoint(session, event));
  if (id === null) return;
  if (kind === 'edge') openOrEditItem(session, id);
  // The first tap brought up the handles, and the second may land on one.
  const isOfCard = kind === 'node' || kind === 'group' || isCardHandle(hit);
  const node = isOfCard ? placedNode(session.store.doc.peek(), id) : undefined;
  if (node?.type === 'file') openFileCard(node);
  else if (node && node.type !== 'link') openOrEditItem(session, id);
}

/** The card under a mouse or pen shows its connect handles. */
function updateHover(session: BoardSession, event: PointerEvent): void {
  if (session.gesture.peek() !== null || session.readOnly.peek() || event.pointerType === 'touch') return;
  const hit = boardHitTest(event.target);
  const isOfCard = hit.kind === 'node' || hit.kind === 'group' || isCardHandle(hit);
  session.hover.value = isOfCard ? hit.id : null;
}

/** A link card would open outside on such a click, but the board has captured the press and gets it instead. */
function onCapturedClick(session: BoardSession, root: HTMLElement, event: MouseEvent): void {
  if (event.target !== root || !linkClickMods(event).mod) return;
  const { kind, id } = boardHitTest(elementUnder(root, event));
  const node = kind === 'node' && id !== null ? placedNode(session.store.doc.peek(), id) : undefined;
  if (node?.type === 'link' && typeof node.url === 'string' && node.url !== '') openUrl(node.url, true);
}

function onContextMenu(session: BoardSession, root: HTMLElement, event: MouseEvent): void {
  if (isLeftAlone(session, event) || !(event.target instanceof Element)) return;
  event.preventDefault();
  event.stopPropagation();
  // During a long press the board has captured the finger.
  const target = (event.target === root && elementUnder(root, event)) || event.target;
  openBoardMenu(session, target, { x: event.clientX, y: event.clientY }, worldPoint(session, event));
}

/** Has a board answer double clicks and taps, hovering, the context menu, the clipboard and drops. Answers what ends that. */
export function wireBoardEvents(session: BoardSession, root: HTMLElement): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  const on = <Type extends keyof HTMLElementEventMap>(
    type: Type,
    handle: (event: HTMLElementEventMap[Type]) => void,
    capture = false,
  ) => root.addEventListener(type, handle, { signal, capture });
  const endEditingOutside = ({ target }: PointerEvent) => {
    if (session.editing.peek() !== null && !isInEditedCard(session, target)) finishCardEditing(session);
  };

  on('dblclick', (event) => onBoardDoubleClick(session, event));
  on('click', (event) => onCapturedClick(session, root, event));
  on('pointermove', (event) => updateHover(session, event));
  on('pointerleave', () => {
    if (session.gesture.peek() === null) session.hover.value = null;
  });
  on('pointerdown', endEditingOutside, true);
  on('contextmenu', (event) => onContextMenu(session, root, event));
  on('copy', (event) => copyBoardSelection(session, event, false));
  on('cut', (event) => copyBoardSelection(session, event, true));
  on('paste', (event) => pasteIntoBoard(session, event));
  // The browser would drag the address of a card's link, and drop it as a new card.
  on('dragstart', (event) => !isLeftAlone(session, event) && event.preventDefault());
  on('dragover', (event) => session.mode.peek() !== 'embed' && allowBoardDrop(session, event));
  on('drop', (event) => session.mode.peek() !== 'embed' && dropOnBoard(session, event));
  synthesiseTouchDoubleTap(root, signal);
  retargetDoubleClick(session, root, signal);
  return () => listening.abort();
}
