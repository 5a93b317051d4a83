import { errorText } from '../../bridge/hostErrors';
import type { CanvasFile } from '../../bridge/records/boards';
import type { ReconcileResult } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import type { FileVersion } from '../../editor/autosave/openText';
import { parseCanvasText } from '../document/canvasText';
import { diffCanvas } from '../document/diffCanvas';
import { canvasIds, mostFrequentAuthor } from '../document/readCanvas';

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
 * How a board whose save was refused goes together with the file. A merged text is a board that lacks nothing. `tried` are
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

/** The host merges lines. That can give broken JSON, or run two records into one, of which the parser keeps the last. */
function isSoundMerge(mergedText: string, baseText: string, mineText: string, theirText: string): boolean {
  const idsOf = (text: string) => canvasIds(parseCanvasText(text));
  try {
    const [merged, base, mine, theirs] = [idsOf(mergedText), idsOf(baseText), idsOf(mineText), idsOf(theirText)];
    const wasDeleted = (id: string) => base.has(id) && !(mine.has(id) && theirs.has(id));
    return [...mine, ...theirs].every((id) => merged.has(id) || wasDeleted(id));
  } catch {
    return false;
  }
}

/** The review after one more change from outside; a run of them is reviewed as one. Null when no record differs. */
export function reviewAfter(shown: ExternalReview | null, before: CanvasFile, next: CanvasFile): ExternalReview | null {
  const prev = shown?.next === before ? shown.prev : before;
  const { added, changed, removed } = diffCanvas(prev, next);
  if (added.length + changed.length + removed.length === 0) return null;
  return { prev, next, by: mostFrequentAuthor(next, added, changed), added, changed, removed, at: Date.now() };
}
