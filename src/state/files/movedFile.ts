/** Finds an open file again that another program, or another person, has renamed or moved. */

import { effect } from '@preact/signals';
import { isAtOrUnder, movedPath } from '../../bridge/paths';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { filePathSet } from '../../bridge/vaultTree';
import { baseName, dirName, fileExtensionOf } from '../../shared/pathParts';
import { diffLines } from '../../shared/text/lineDiff';
import { notifyPathMoved, onPathMoved } from './pathMoves';

/** A sync may bring the new name well before it takes the old one away, or after. */
const longestMoveMs = 30_000;
/** A file with another text than the one that went must have come at nearly the same moment. */
const changedMoveMs = 3000;
const candidateLimit = 8;

/** When files came into the vault that weren't there before. Those that the page has moved itself are not among them. */
const appearedAt = new Map<string, number>();
/** New paths by old ones, as a host has suggested them. */
const suggestedPaths = new Map<string, string>();
let isNoticing = false;

/** From the first call on, new files are noticed. Whoever opens a file that may have to be found again calls it. */
export function noticeNewFiles(): void {
  if (isNoticing) return;
  isNoticing = true;
  let known: ReadonlySet<string> | undefined;
  const explained = new Set<string>();
  onPathMoved((_, to) => {
    explained.add(to);
    appearedAt.delete(to);
  });
  effect(() => {
    const paths = filePathSet.value;
    // The tree was not read yet.
    if (!known && paths.size === 0) return;
    const now = Date.now();
    for (const [path, time] of appearedAt) if (now - time > 2 * longestMoveMs) appearedAt.delete(path);
    const isExplained = (path: string) => [...explained].some((place) => isAtOrUnder(path, place));
    for (const path of paths) if (known && !known.has(path) && !isExplained(path)) appearedAt.set(path, now);
    explained.clear();
    known = paths;
  });
}

/** A file that is no longer at its path. */
export interface GoneFile {
  readonly path: string;
  /** When that was noticed. */
  readonly goneAt: number;
  /** What it has held, the newest first. */
  readonly texts: readonly string[];
  /** Whether others have told that it held this. */
  readonly isKnown?: ((text: string) => boolean) | undefined;
}

/**
 * Where the file is now: the new one that holds what it held. With `mayBeChanged` also one that holds most of it, when no
 * other does: somebody may have saved right before. Undefined when it was deleted, or its new name isn't here yet.
 */
export function findMovedFile(file: GoneFile, mayBeChanged: boolean): string | undefined {
  const { path: from, goneAt, texts, isKnown } = file;
  const suggested = suggestedPaths.get(from);
  if (suggested !== undefined && isMostlySame(texts[0] ?? '', readText(suggested) ?? '')) return suggested;
  const candidates = [...appearedAt]
    .map(([path, time]) => ({ path, distance: Math.abs(time - goneAt) }))
    .filter(({ path, distance }) => distance <= longestMoveMs && fileExtensionOf(path) === fileExtensionOf(from))
    // Conflict copies have the text of a file for other reasons.
    .filter(({ path }) => path !== from && !path.includes('.conflict-'))
    // Notes made from one template hold the same, and a folder may have been moved with all of them.
    .sort((a, b) => strangeness(a.path, from) - strangeness(b.path, from) || a.distance - b.distance)
    .slice(0, candidateLimit)
    .map((candidate) => ({ ...candidate, text: readText(candidate.path) }));
  const same = candidates.find(({ path, text }) => {
    // Every empty file holds the same.
    if (!text) return text === '' && texts.includes('') && dirName(path) === dirName(from);
    return texts.includes(text) || isKnown?.(text) === true;
  });
  if (same || !mayBeChanged) return same?.path;
  const [similar, ...others] = candidates.filter(
    ({ distance, text }) => text && distance <= changedMoveMs && isMostlySame(texts[0] ?? '', text),
  );
  return others.length === 0 ? similar?.path : undefined;
}

/** A host that moves an open file itself may show it before it tells of the change. Whoever has it open looks there now. */
export function suggestMove(from: string, to: string): void {
  suggestedPaths.set(from, to);
  fanOutWatchEvents([
    { path: from, kind: 'delete' },
    { path: to, kind: 'create' },
  ]);
  suggestedPaths.delete(from);
}

function strangeness(path: string, from: string): number {
  return baseName(path) === baseName(from) ? 0 : dirName(path) === dirName(from) ? 1 : 2;
}

function readText(path: string): string | null {
  try {
    return vaultStore().readText(path);
  } catch {
    return null;
  }
}

function isMostlySame(before: string, after: string): boolean {
  const deleted = diffLines(before, after).reduce((sum, { from, to }) => sum + to - from, 0);
  return 4 * (before.length - deleted) >= 3 * Math.max(before.length, after.length);
}

/**
 * Tells the page of such a move as of one of its own. Where the file's folder is gone as well, that was moved, and the file
 * in it perhaps renamed.
 */
export function notifyFileFound(from: string, to: string): void {
  let [folder, place] = [dirName(from), dirName(to)];
  if (folder === place || !isGone(folder)) {
    notifyPathMoved(from, to);
    return;
  }
  while (baseName(folder) === baseName(place) && isGone(dirName(folder)))
    [folder, place] = [dirName(folder), dirName(place)];
  notifyPathMoved(folder, place);
  const moved = movedPath(from, folder, place);
  if (moved !== to) notifyPathMoved(moved, to);
}

function isGone(folder: string): boolean {
  return folder !== '' && !vaultStore().exists(folder);
}
