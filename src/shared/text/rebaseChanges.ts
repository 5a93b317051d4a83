import { diffLines } from './lineDiff';
import type { TextChange } from './textChanges';

/**
 * Their changes to a common base, moved so that they apply to my text. What both sides changed alike is there already.
 * Null when a change of theirs collides with one of mine. Where both insert at one place, mine comes first.
 */
export function rebaseChanges(base: string, mine: string, theirs: string): TextChange[] | null {
  const ours = diffLines(base, mine);
  const rebased: TextChange[] = [];
  for (const change of diffLines(base, theirs)) {
    if (ours.some((own) => isSame(own, change))) continue;
    if (ours.some((own) => collide(own, change))) return null;
    const earlier = ours.filter((own) => own.to <= change.from);
    const shift = earlier.reduce((sum, own) => sum + growth(own), 0);
    rebased.push({ from: change.from + shift, to: change.to + shift, insert: change.insert });
  }
  return rebased;
}

function growth(change: TextChange): number {
  return change.insert.length - (change.to - change.from);
}

function isSame(one: TextChange, other: TextChange): boolean {
  return one.from === other.from && one.to === other.to && one.insert === other.insert;
}

/** Changes that only touch don't collide. */
function collide(one: TextChange, other: TextChange): boolean {
  return one.from < other.to && other.from < one.to;
}
