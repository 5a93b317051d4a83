import type { SyntaxNode } from '../dialect/noteParser';

const lists = new Set(['BulletList', 'OrderedList']);

/** How many lists a list item stands in, from 1 to 6. */
export function listDepth(item: SyntaxNode): number {
  let depth = 0;
  for (let node = item.parent; node && depth < 6; node = node.parent) {
    if (lists.has(node.name)) depth += 1;
  }
  return Math.max(depth, 1);
}

/** What stands before a list item: its own number, or a dot that tells how deep it is. */
export function bulletGlyph(depth: number, ordered: boolean, label: string): string {
  if (ordered) return label;
  return depth <= 1 ? '•' : depth === 2 ? '◦' : '▪';
}
