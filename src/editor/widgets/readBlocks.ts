import type { syntaxTree } from '@codemirror/language';
import type { ChangeDesc } from '@codemirror/state';
import type { TextRange } from '../text/lineRanges';

export type Tree = ReturnType<typeof syntaxTree>;

/** A paragraph, a table, a fence: what stands in a text by itself, on its own or in lists and quotes. */
export interface TextBlock extends TextRange {
  /** Lezer keeps this object for as long as the block stays the same, wherever it moves. */
  readonly tree: Tree;
}

/** The blocks of a note from a position on, or back from there. One that touches the position comes first. */
export function* blocksFrom(tree: Tree, position: number, back = false): Generator<TextBlock> {
  const cursor = tree.cursor();
  const enter = () => (back ? cursor.childBefore(position + 1) : cursor.childAfter(position - 1));
  for (let found = enter(); found; ) {
    const isBlock = cursor.type.is('LeafBlock');
    if (isBlock && cursor.tree) yield { from: cursor.from, to: cursor.to, tree: cursor.tree };
    found = (!isBlock && enter()) || (back ? cursor.prev(false) : cursor.next(false));
  }
}

/** A part of a text with the blocks in it. */
export interface ReadPart extends TextRange {
  readonly blocks: readonly TextBlock[];
}

/**
 * The parts of a text that a parser has read anew, in order: around each change, and where the last tree had ended. All
 * else stands as it stood, so that a letter costs as much in a long note as in a short one.
 */
export function newlyReadParts(before: Tree, tree: Tree, changes: ChangeDesc): readonly ReadPart[] {
  const unread: TextRange[] = [];
  changes.iterChangedRanges((_fromA, _toA, from, to) => unread.push({ from, to }), true);
  const readTo = changes.mapPos(Math.min(before.length, changes.length), 1);
  if (readTo < tree.length) unread.push({ from: readTo, to: tree.length });

  const back = changes.invertedDesc;
  const isKept = (block: TextBlock) => {
    const place = back.mapPos(block.from, 1);
    for (const { from, tree: old } of blocksFrom(before, place)) {
      if (from >= place) return from === place && old === block.tree;
    }
    return false;
  };

  const parts: ReadPart[] = [];
  for (const { from, to } of unread) {
    const last = parts.at(-1);
    if (last && to <= last.to) continue;
    const above: TextBlock[] = [];
    for (const block of blocksFrom(tree, from, true)) {
      if (block.to < from && (block.to <= (last?.to ?? -1) || isKept(block))) break;
      above.unshift(block);
    }
    const below: TextBlock[] = [];
    for (const block of blocksFrom(tree, from)) {
      if (block.from > to && isKept(block)) break;
      if (block.from > (above.at(-1)?.from ?? -1)) below.push(block);
    }
    const blocks = [...above, ...below];
    parts.push({ from: Math.min(from, blocks[0]?.from ?? from), to: Math.max(to, blocks.at(-1)?.to ?? to), blocks });
  }
  return parts;
}
