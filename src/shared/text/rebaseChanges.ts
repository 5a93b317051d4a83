import { diffLines } from './lineDiff';
import { typedBeyond } from './sharedTyping';
import type { TextChange } from './textChanges';

/** With `inside` it is what they inserted beyond an insertion of mine, and belongs that far into it. */
type TheirChange = TextChange & { readonly inside?: { readonly own: TextChange; readonly offset: number } };

/**
 * Their changes to a common base, moved so that they apply to my text. What both sides changed alike is there already.
 * Null when a change of theirs collides with one of mine. Where both insert at one place, mine comes first.
 */
export function rebaseChanges(base: string, mine: string, theirs: string): TextChange[] | null {
  return rebase(diffLines(base, mine), diffLines(base, theirs));
}

/**
 * The same for a text that several people write, where one edit can reach both sides, through the room and through the
 * file. What two insertions at one place have in common is the same typing, and stands once.
 */
export function rebaseLiveChanges(base: string, mine: string, theirs: string): TextChange[] | null {
  const ours = diffLines(base, mine);
  const others = diffLines(base, theirs);
  const all = [...ours, ...others];
  const unmatched = new Set(ours);
  const beyondOurs = others.flatMap((change) => {
    for (const own of unmatched) {
      const more = beyondOwn(base, own, change, all);
      if (more && unmatched.delete(own)) return more.insert === '' ? [] : [more];
    }
    return [change];
  });
  return rebase(ours, beyondOurs);
}

/** Null unless both can be taken as insertions at one place, with no other change between them, and share some typing. */
function beyondOwn(base: string, own: TextChange, change: TextChange, all: readonly TextChange[]): TheirChange | null {
  const [at, end] = [Math.min(own.from, change.from), Math.max(own.from, change.from)];
  const mine = insertedAt(base, own, at);
  const theirs = insertedAt(base, change, at);
  if (mine === null || theirs === null) return null;
  if (all.some((other) => other !== own && other !== change && other.from <= end && other.to >= at)) return null;
  const lead = base.slice(base.lastIndexOf('\n', at - 1) + 1, at);
  const trail = base.slice(at, base.indexOf('\n', at) + 1 || undefined);
  const more = typedBeyond({ lead, trail }, mine, theirs);
  return more && { from: at, to: at, insert: more.insert, inside: { own, offset: more.from } };
}

/** What to insert at an earlier place to the same effect: "n the" behind "the" is "then " before it. Null if nothing does. */
function insertedAt(base: string, { from, to, insert }: TextChange, at: number): string | null {
  if (from !== to || from - at > insert.length) return null;
  const passed = base.slice(at, from);
  return insert.endsWith(passed) ? (passed + insert).slice(0, insert.length) : null;
}

function rebase(ours: readonly TextChange[], others: readonly TheirChange[]): TextChange[] | null {
  const rebased: TextChange[] = [];
  for (const change of others) {
    const { inside } = change;
    if (!inside && ours.some((own) => isSame(own, change))) continue;
    if (ours.some((own) => collide(own, change))) return null;
    const earlier = ours.filter((own) => own.to <= change.from && own !== inside?.own);
    const shift = earlier.reduce((sum, own) => sum + growth(own), inside?.offset ?? 0);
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
