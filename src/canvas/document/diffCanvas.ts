import type { CanvasFile } from '../../bridge/records/boards';
import { canvasItems } from './readCanvas';

/** Ids of cards, edges and strokes. */
export interface CanvasDiff {
  readonly added: readonly string[];
  readonly changed: readonly string[];
  readonly removed: readonly string[];
}

/** What `b` has more, other and less than `a`. A record that is an equal copy has not changed. */
export function diffCanvas(a: CanvasFile, b: CanvasFile): CanvasDiff {
  const [before, after] = [canvasItems(a), canvasItems(b)];
  const added: string[] = [];
  const changed: string[] = [];
  for (const [id, item] of after) {
    const old = before.get(id);
    if (!old) added.push(id);
    else if (old !== item && JSON.stringify(old) !== JSON.stringify(item)) changed.push(id);
  }
  return { added, changed, removed: [...before.keys()].filter((id) => !after.has(id)) };
}
