import type { CanvasFile } from '../../bridge/records/boards';
import { sameJson } from '../../shared/mergeChanges';
import { text } from '../../shared/recordRules';
import { singleSpanChange } from '../../shared/text/textChanges';
import { diffCanvas } from '../document/diffCanvas';
import { deleteCanvasItems, patchNodes, setInkStrokes } from '../document/editCanvas';
import {
  type CanvasItem,
  canvasItems,
  canvasNodeIndex,
  inkStrokesOf,
  mostFrequentAuthor,
} from '../document/readCanvas';
import { type MergedBoard, mergeBoards } from './mergeBoards';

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

/** Cards, groups and edges that somebody writes in, each with the texts that have been typed over since the file last brought one. */
export type OpenItems = ReadonlyMap<string, Set<string>>;

export interface ReconciledBoard extends MergedBoard {
  /** Whose version lost a text, so that it has to go into a copy. */
  readonly loser: 'mine' | 'theirs' | null;
}

/** How the board and a newer version of its file go together, both grown from `saved`. What somebody is writing stays. */
export function reconcileBoard(
  saved: CanvasFile,
  mine: CanvasFile,
  theirs: CanvasFile,
  open: OpenItems,
): ReconciledBoard {
  const base = sinceOpened(saved, theirs, open);
  const merged = mergeBoards(base, mine, theirs, 'theirs');
  if (merged.conflicts.size === 0) return { ...merged, loser: null };
  if (![...merged.conflicts].some((id) => open.has(id))) return { ...merged, loser: 'mine' };
  return { ...mergeBoards(base, mine, theirs, 'mine'), loser: 'theirs' };
}

/**
 * The version from which board and file have grown, after saves that failed: a host may fail after it has written. A record
 * that the file has as one of those saves had it, or lacks like that, comes from there.
 */
export function withTriedSaves(saved: CanvasFile, tried: readonly CanvasFile[], theirs: CanvasFile): CanvasFile {
  if (tried.length === 0) return saved;
  const [before, found] = [canvasItems(saved), canvasItems(theirs)];
  const written = tried.map(canvasItems);
  const isWritten = (id: string) =>
    !sameJson(before.get(id), found.get(id)) && written.some((items) => sameJson(items.get(id), found.get(id)));
  const ids = new Set([...before.keys(), ...found.keys()].filter(isWritten));
  const grown = <Item extends CanvasItem>(old: readonly Item[], now: readonly Item[]) => [
    ...old.filter((item) => !ids.has(item?.id)),
    ...now.filter((item) => ids.has(item?.id)),
  ];
  const doc = { ...saved, nodes: grown(saved.nodes, theirs.nodes), edges: grown(saved.edges, theirs.edges) };
  return setInkStrokes(doc, grown(inkStrokesOf(saved), inkStrokesOf(theirs)));
}

/**
 * Programs and sync tools put old boards back. An open item that is gone, or whose text is one that was typed over, counts
 * as where the writing began, so that what was written since stays.
 */
function sinceOpened(base: CanvasFile, theirs: CanvasFile, open: OpenItems): CanvasFile {
  let doc = base;
  for (const [id, typedOver] of open) {
    const found = cardText(theirs, id);
    if (!canvasItems(theirs).has(id)) doc = deleteCanvasItems(doc, [id]);
    // Once: two people who take each other's words back would go on for ever.
    else if (typedOver.delete(found)) doc = patchNodes(doc, new Map([[id, { text: found }]]));
  }
  return doc;
}

/** What is written on a card; "" for anything else. */
export function cardText(doc: CanvasFile, id: string): string {
  return text(canvasNodeIndex(doc).get(id)?.text, '');
}

/** Whether a board has every word that the cards of an earlier one have. */
export function isContinued(earlier: CanvasFile, later: CanvasFile): boolean {
  return [...canvasNodeIndex(earlier).keys()].every((id) => {
    const change = singleSpanChange(cardText(earlier, id), cardText(later, id));
    return !change || change.from === change.to;
  });
}

/** The review after one more change from outside; a run of them is reviewed as one. Null when no record differs. */
export function reviewAfter(shown: ExternalReview | null, before: CanvasFile, next: CanvasFile): ExternalReview | null {
  const prev = shown?.next === before ? shown.prev : before;
  const { added, changed, removed } = diffCanvas(prev, next);
  if (added.length + changed.length + removed.length === 0) return null;
  return { prev, next, by: mostFrequentAuthor(next, added, changed), added, changed, removed, at: Date.now() };
}
