import { leastConnectableSize } from '../board/BoardHandles';
import { lowestScoring } from '../geometry/nearest';
import type { BoardSession } from '../session';

/** What a press landed on. */
export interface BoardHit {
  readonly kind: 'empty' | 'handle' | 'node' | 'group' | 'edge' | 'stroke';
  /** Of the item, or of the item that the handle belongs to. */
  readonly id: string | null;
  readonly handle: string | null;
  readonly target: Element | null;
}

/** Screen pixels by which a finger may miss the middle of a handle: on free ground, and on a card. */
const fingerReach = 22;
const reachOnCard = 14;
/** In the order in which they count on one element. */
const kinds = ['handle', 'node', 'group', 'edge', 'stroke'] as const;
const anyKind = kinds.map((kind) => `[data-canvas-${kind}]`).join();

/** The item or handle that an element is part of. */
export function boardHitTest(pressed: EventTarget | null): BoardHit {
  const target = pressed instanceof Element ? pressed : null;
  const item = target?.closest(anyKind);
  const kind = kinds.find((kind) => item?.hasAttribute(`data-canvas-${kind}`));
  if (!item || !kind) return { kind: 'empty', id: null, handle: null, target };
  const value = item.getAttribute(`data-canvas-${kind}`);
  if (kind === 'handle') return { kind, id: item.getAttribute('data-canvas-id'), handle: value, target };
  return { kind, id: value, handle: null, target };
}

/** All that lies under a place on the page, the topmost first. */
function hitsAt({ clientX, clientY }: MouseEvent): BoardHit[] {
  return document.elementsFromPoint(clientX, clientY).map(boardHitTest);
}

/**
 * What a double click means: ink has nothing to open, but the card under it may. The ends of an edge, which its first click
 * brings up, reach over its label and over the cards.
 */
export function openedItem(event: MouseEvent): BoardHit {
  const hit = boardHitTest(event.target);
  const isInk = hit.kind === 'stroke' || hit.handle?.startsWith('ink-');
  const isEdgeEnd = hit.handle?.startsWith('edge-');
  const isMeant = ({ kind }: BoardHit) => kind === 'node' || (isEdgeEnd && (kind === 'edge' || kind === 'group'));
  return ((isInk || isEdgeEnd) && hitsAt(event).find(isMeant)) || hit;
}

/**
 * What a finger means near handles: the nearest one, but on a card only from so near that enough of its face is left to
 * move it by. Measured here, since Chromium gives a finger to what answers to taps nearby, such as the text of a card.
 */
function touchedItem(root: Element, { clientX, clientY, target }: PointerEvent): BoardHit {
  const distanceTo = (handle: Element) => {
    const { x, y, width, height } = handle.getBoundingClientRect();
    return Math.hypot(clientX - x - width / 2, clientY - y - height / 2);
  };
  const hit = boardHitTest(target);
  const handle = lowestScoring(root.querySelectorAll('.orvu-canvas-handle'), distanceTo);
  const under = document.elementsFromPoint(clientX, clientY);
  if (!handle || under[0]?.closest('[data-canvas-chrome]')) return hit;
  // A group is the ground of the cards in it.
  const cards = `[data-canvas-node], [data-canvas-group="${CSS.escape(handle.getAttribute('data-canvas-id') ?? '')}"]`;
  const card = under.find((element) => element.matches(cards));
  const { width = 0, height = 0 } = card?.getBoundingClientRect() ?? {};
  const reach = card ? Math.min(reachOnCard, (Math.min(width, height) - leastConnectableSize) / 2) : fingerReach;
  if (distanceTo(handle) <= reach) return boardHitTest(handle);
  return card && hit.kind === 'handle' ? boardHitTest(card) : hit;
}

/** What a press means. A finger on a selected card where ink lies over that means the card. */
export function pressedItem({ root, store }: BoardSession, event: PointerEvent): BoardHit {
  if (event.pointerType !== 'touch' || !root) return boardHitTest(event.target);
  const hit = touchedItem(root, event);
  const { nodes, strokes } = store.selection.peek();
  const isSelected = ({ kind, id }: BoardHit) => kind === 'node' && id !== null && nodes.has(id);
  const isLooseInk = hit.kind === 'stroke' && !strokes.has(hit.id ?? '');
  return (isLooseInk && hitsAt(event).find(isSelected)) || hit;
}

/** Whether it is a handle that connects or resizes a card. */
export function isCardHandle({ kind, handle }: BoardHit): boolean {
  return kind === 'handle' && !handle?.startsWith('edge-');
}
