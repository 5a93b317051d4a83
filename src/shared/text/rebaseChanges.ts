import { diffLines } from './lineDiff';
import type { TextChange } from './textChanges';

/** With `side` it is what they inserted beyond an insertion of mine, and belongs on that side of it. */
type TheirChange = TextChange & { readonly side?: 'before' | 'after' };

/**
 * Their changes to a common base, moved so that they apply to my text. What both sides changed alike is there already.
 * Null when a change of theirs collides with one of mine. Where both insert at one place, mine comes first.
 */
export function rebaseChanges(base: string, mine: string, theirs: string): TextChange[] | null {
  return rebase(diffLines(base, mine), diffLines(base, theirs));
}

/**
 * The same for a text that several people write, where one edit can reach both sides, through the room and through the
 * file. Of two insertions at one place, one that begins or ends the other is the same typing at an earlier moment.
 */
export function rebaseLiveChanges(base: string, mine: string, theirs: string): TextChange[] | null {
  const ours = diffLines(base, mine);
  return rebase(
    ours,
    diffLines(base, theirs).flatMap((change) => beyondOwn(change, ours)),
  );
}

function beyondOwn(change: TextChange, ours: readonly TextChange[]): TheirChange[] {
  const { from, to, insert } = change;
  const own = from === to ? ours.find((other) => other.from === from && other.to === to)?.insert : undefined;
  if (own === undefined) return [change];
  if (own.startsWith(insert) || endsWithWords(own, insert)) return [];
  if (insert.startsWith(own)) return [{ from, to, insert: insert.slice(own.length), side: 'after' }];
  if (endsWithWords(insert, own)) return [{ from, to, insert: insert.slice(0, -own.length), side: 'before' }];
  return [change];
}

/** A word grows at its end: "possible" is no earlier moment of "impossible". */
function endsWithWords(text: string, end: string): boolean {
  const seam = text.length - end.length;
  return text.endsWith(end) && !/^[\p{L}\p{N}]{2}$/u.test(text.slice(seam - 1, seam + 1));
}

function rebase(ours: readonly TextChange[], others: readonly TheirChange[]): TextChange[] | null {
  const rebased: TextChange[] = [];
  for (const change of others) {
    if (!change.side && ours.some((own) => isSame(own, change))) continue;
    if (ours.some((own) => collide(own, change))) return null;
    const earlier = ours.filter(
      (own) => own.to <= change.from && !(change.side === 'before' && own.from === change.from),
    );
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
