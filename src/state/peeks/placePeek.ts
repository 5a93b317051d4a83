import { activeLeaf } from '../leaves';

/** What a peek is opened beside, in the coordinates of the viewport. */
export type PeekAnchor = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>;

export interface PeekSize {
  readonly w: number;
  readonly h: number;
}

/** Kept free towards the anchor and towards the edges of the viewport. */
const gap = 6;

/** A native web view is drawn over everything of the page. */
function webViewRects(): DOMRect[] {
  const leafId = CSS.escape(activeLeaf.peek()?.id ?? '');
  return [...document.querySelectorAll(`[data-leaf="${leafId}"] .orvu-web-host`)]
    .map((view) => view.getBoundingClientRect())
    .filter(({ width, height }) => width > 0 && height > 0);
}

/** The corner of a window below or above its anchor, clear of web views if it can be; else as near as there is room. */
export function placePeek(anchor: PeekAnchor, { w, h }: PeekSize): { readonly x: number; readonly y: number } {
  const lastX = innerWidth - w - gap;
  const lastY = innerHeight - h - gap;
  const fitting = [anchor.bottom + gap, anchor.top - h - gap]
    .flatMap((y) => [anchor.left, anchor.right - w].map((x) => ({ x, y })))
    .filter(({ x, y }) => x >= gap && x <= lastX && y >= gap && y <= lastY);
  const views = webViewRects();
  const clear = fitting.find(({ x, y }) =>
    views.every(({ left, top, right, bottom }) => x >= right || x + w <= left || y >= bottom || y + h <= top),
  );
  const clamped = {
    x: Math.max(gap, Math.min(anchor.left, lastX)),
    y: Math.max(gap, Math.min(anchor.bottom + gap, lastY)),
  };
  const { x, y } = clear ?? fitting[0] ?? clamped;
  return { x: Math.round(x), y: Math.round(y) };
}
