import { errorText } from '../../bridge/hostErrors';
import type { CanvasFile } from '../../bridge/records/boards';
import type { ReconcileResult } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import type { FileVersion } from '../../editor/autosave/fileVersion';
import { isPlainObject } from '../../shared/recordRules';
import { parseCanvasText } from '../document/canvasText';
import { diffCanvas } from '../document/diffCanvas';
import { canvasItems, inkStrokesOf, mostFrequentAuthor } from '../document/readCanvas';

/** What has changed from outside since the user last changed anything. */
export interface ExternalReview {
  readonly prev: CanvasFile;
  readonly next: CanvasFile;
  readonly by: string | null;
  readonly added: readonly string[];
  readonly changed: readonly string[];
  readonly removed: readonly string[];
  /** Milliseconds since the epoch. */
  readonly at: number;
}

/**
 * How a board whose save was refused goes together with the file. A merged text has the changes of both, and no other. `tried` are
 * the texts of failed saves since `base`: the file may have grown from one of them all the same.
 */
export function reconcileBoard(
  path: string,
  base: FileVersion,
  mine: string,
  disk: FileVersion,
  tried: readonly string[],
): ReconcileResult | { readonly kind: 'failed'; readonly reason: string } {
  if (tried.includes(disk.text)) return { kind: 'unchanged' };
  try {
    const result = vaultStore().reconcile(path, base.text, mine, disk.text, disk.savedAt > base.savedAt, 'external');
    if (result.kind === 'unchanged' || result.kind === 'conflict') return result;
    const outcome = result.kind === 'merged' ? result.merged : disk.text;
    const isSound =
      (result.kind === 'swap' || isSoundMerge(outcome, base.text, mine, disk.text)) &&
      tried.every((text) => isSoundMerge(outcome, text, mine, outcome));
    return isSound ? result : { kind: 'conflict' };
  } catch (error) {
    return { kind: 'failed', reason: errorText(error) };
  }
}

/**
 * The host merges lines, and cards have many lines in common. That can give broken JSON, run two records into one, double
 * one, or, where cards have changed places, put the text of one on another.
 */
function isSoundMerge(mergedText: string, baseText: string, mineText: string, theirText: string): boolean {
  try {
    const docs = [mergedText, baseText, mineText, theirText].map(parseCanvasText);
    const [merged, base, mine, theirs] = docs.map((doc) => Object.fromEntries(canvasItems(doc)));
    const [surplus = 0, , ...surplusOfSides] = docs.map(countUnlisted);
    return surplus <= Math.max(...surplusOfSides) && hasBothChanges(merged, base, mine, theirs);
  } catch {
    return false;
  }
}

/** Records without an id of their own. */
function countUnlisted(doc: CanvasFile): number {
  return doc.nodes.length + doc.edges.length + inkStrokesOf(doc).length - canvasItems(doc).size;
}

/** Key by key. A value that both sides have changed is the host's to merge, as long as it stays. */
function hasBothChanges(merged: unknown, base: unknown, mine: unknown, theirs: unknown): boolean {
  if (isPlainObject(merged) && isPlainObject(mine) && isPlainObject(theirs)) {
    const before = isPlainObject(base) ? base : {};
    return Object.keys({ ...merged, ...mine, ...theirs }).every((key) =>
      hasBothChanges(merged[key], before[key], mine[key], theirs[key]),
    );
  }
  const [result, old, own, other] = [merged, base, mine, theirs].map((value) => JSON.stringify(value));
  if (own === old) return result === other;
  return other === old || other === own ? result === own : result !== undefined;
}

/** The review after one more change from outside; a run of them is reviewed as one. Null when no record differs. */
export function reviewAfter(shown: ExternalReview | null, before: CanvasFile, next: CanvasFile): ExternalReview | null {
  const prev = shown?.next === before ? shown.prev : before;
  const { added, changed, removed } = diffCanvas(prev, next);
  if (added.length + changed.length + removed.length === 0) return null;
  return { prev, next, by: mostFrequentAuthor(next, added, changed), added, changed, removed, at: Date.now() };
}
