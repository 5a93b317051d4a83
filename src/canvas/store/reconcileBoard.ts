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

/** How a board whose save was refused goes together with the file. A merged text is a board that lacks nothing. */
export function reconcileBoard(
  path: string,
  base: FileVersion,
  mine: string,
  disk: FileVersion,
): ReconcileResult | { readonly kind: 'failed'; readonly reason: string } {
  try {
    const result = vaultStore().reconcile(path, base.text, mine, disk.text, disk.savedAt > base.savedAt, 'external');
    const isBroken = result.kind === 'merged' && !isSoundMerge(result.merged, base.text, mine, disk.text);
    return isBroken ? { kind: 'conflict' } : result;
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
