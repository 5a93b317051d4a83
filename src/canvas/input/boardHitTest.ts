/** What a press landed on. */
export interface BoardHit {
  readonly kind: 'empty' | 'handle' | 'node' | 'group' | 'edge' | 'stroke';
  /** Of the item, or of the item that the handle belongs to. */
  readonly id: string | null;
  readonly handle: string | null;
  readonly target: Element | null;
}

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
