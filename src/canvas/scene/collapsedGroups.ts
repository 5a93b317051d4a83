import type { CanvasFile, CanvasNodeRecord, InkStroke } from '../../bridge/records/boards';
import { canvasFlag, placedNodes, placedStrokes } from '../document/readCanvas';
import { type Rect, rectContains } from '../geometry/rects';

/** What collapsed groups hide. */
export interface CollapseIndex {
  readonly nodes: ReadonlySet<string>;
  readonly strokes: ReadonlySet<string>;
  /** The group that hides a card. */
  readonly owner: ReadonlyMap<string, string>;
  /** How many cards and strokes a group hides. */
  readonly counts: ReadonlyMap<string, number>;
}

const nothingHidden: CollapseIndex = { nodes: new Set(), strokes: new Set(), owner: new Map(), counts: new Map() };

export function isCollapsedGroup(node: CanvasNodeRecord): boolean {
  return node.type === 'group' && canvasFlag(node, 'collapsed');
}

/** What collapsed groups hide. Larger ones come first: one inside another is hidden, and hides nothing itself. */
export function indexCollapsedGroups(doc: CanvasFile, strokeRect: (stroke: InkStroke) => Rect): CollapseIndex {
  const groups = placedNodes(doc).filter(isCollapsedGroup);
  if (groups.length === 0) return nothingHidden;
  const owner = new Map<string, string>();
  const strokes = new Set<string>();
  const counts = new Map<string, number>();
  for (const group of groups.sort((a, b) => b.width * b.height - a.width * a.height)) {
    if (owner.has(group.id)) continue;
    const hiddenBefore = owner.size + strokes.size;
    for (const node of placedNodes(doc)) {
      if (node !== group && !owner.has(node.id) && rectContains(group, node)) owner.set(node.id, group.id);
    }
    for (const stroke of placedStrokes(doc)) if (rectContains(group, strokeRect(stroke))) strokes.add(stroke.id);
    counts.set(group.id, owner.size + strokes.size - hiddenBefore);
  }
  return { nodes: new Set(owner.keys()), strokes, owner, counts };
}
