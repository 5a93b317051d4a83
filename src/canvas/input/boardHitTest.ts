import { placedNode } from '../document/readCanvas';
import { rectsOverlap } from '../geometry/rects';
import type { BoardSession } from '../session';

/** What a press landed on. */
export interface BoardHit {
  readonly kind: 'empty' | 'handle' | 'node' | 'group' | 'edge' | 'stroke';
  /** Of the item, or of the item that the handle belongs to. */
  readonly id: string | null;
  readonly handle: string | null;
  readonly target: Element | null;
}

/** Screen pixels. On a card this large, enough of its face is left beside its handles. */
const leastGrippedSize = 44;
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
 * What a press means. A finger needs large handles, but where they reach over the face of their card, or of one beside it,
 * it means the card. So it does on a selected card where ink lies over that.
 */
export function pressedItem({ store, camera }: BoardSession, event: PointerEvent): BoardHit {
  const hit = boardHitTest(event.target);
  if (event.pointerType !== 'touch') return hit;
  if (hit.kind === 'stroke') {
    const { nodes, strokes } = store.selection.peek();
    const isSelected = ({ kind, id }: BoardHit) => kind === 'node' && id !== null && nodes.has(id);
    return (!strokes.has(hit.id ?? '') && hitsAt(event).find(isSelected)) || hit;
  }
  if (!isCardHandle(hit)) return hit;
  const doc = store.doc.peek();
  const owner = placedNode(doc, hit.id ?? '');
  const isSmall = !owner || Math.min(owner.width, owner.height) * camera.view.peek().zoom < leastGrippedSize;
  const isMeant = ({ kind, id }: BoardHit) => {
    if (id === hit.id) return isSmall && (kind === 'node' || kind === 'group');
    const other = kind === 'node' && id !== null ? placedNode(doc, id) : undefined;
    return other !== undefined && owner !== undefined && !rectsOverlap(owner, other);
  };
  return hitsAt(event).find(isMeant) ?? hit;
}

/** Whether it is a handle that connects or resizes a card. */
export function isCardHandle({ kind, handle }: BoardHit): boolean {
  return kind === 'handle' && !handle?.startsWith('edge-');
}
