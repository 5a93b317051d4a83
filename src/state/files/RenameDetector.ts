/** Finds an open file again that another program, or another person, has renamed or moved. */

import { effect } from '@preact/signals';
import { readMeta } from '../../bridge/indexLookups';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { filePathSet, folderPathSet, refreshTree } from '../../bridge/vaultTree';
import { firstCallOnly } from '../../shared/firstCallOnly';
import { baseName, dirName, fileExtensionOf, isAtOrUnder, movedPath } from '../../shared/pathParts';
import { diffLines } from '../../shared/text/lineDiff';
import { withFallback } from '../../shared/withFallback';
import { notifyPathMoved, onPathMoved } from './pathMoves';

/** A sync may bring the new name well before it takes the old one away, or after. */
const longestMoveMs = 30_000;
/** A file with another text than the last of the one that went must have come at nearly the same moment: else it is a copy. */
const changedMoveMs = 3000;
/** Until a file that is gone counts as deleted: the news of its new name may come later. */
const newsDelayMs = 2000;
const candidateLimit = 8;

/** When a file came into the vault, and when it got its present name: it may have been renamed several times in a row. */
interface Appearance {
  readonly first: number;
  readonly last: number;
}

/** Files that weren't there before. Those that the page has moved itself are not among them. */
const appearances = new Map<string, Appearance>();
/** Files that came and soon went again. Whatever comes right then may be one of them under its next name. */
let passing: readonly { readonly first: number; readonly goneAt: number }[] = [];
/** New paths by old ones, as a host has suggested them. */
const suggestedPaths = new Map<string, string>();

const noticeNewFiles = firstCallOnly(() => {
  let known: ReadonlySet<string> | undefined;
  const explained = new Set<string>();
  onPathMoved((_, to) => {
    explained.add(to);
    appearances.delete(to);
  });
  effect(() => {
    const paths = filePathSet.value;
    // The tree was not read yet.
    if (!known && paths.size === 0) return;
    const now = Date.now();
    passing = passing.filter(({ goneAt }) => now - goneAt <= changedMoveMs);
    for (const [path, { first, last }] of appearances) {
      if (!paths.has(path)) passing = [...passing, { first, goneAt: now }];
      if (!paths.has(path) || now - last > 2 * longestMoveMs) appearances.delete(path);
    }
    const appearance = { first: Math.min(now, ...passing.map(({ first }) => first)), last: now };
    const isExplained = (path: string) => [...explained].some((place) => isAtOrUnder(path, place));
    for (const path of paths) if (known && !known.has(path) && !isExplained(path)) appearances.set(path, appearance);
    explained.clear();
    known = paths;
  });
});

/** A file as whoever has it open knows it. */
interface OpenFile {
  readonly path: string;
  /** What it has held, the newest first. */
  readonly texts: readonly string[];
  /** The hash of its bytes, for a file that isn't read as text. */
  readonly hash?: string | null | undefined;
  /** Whether others have told that it held this. */
  readonly isKnown?: ((text: string) => boolean) | undefined;
}

/** Looks for an open file while there is none at its path. */
export class RenameDetector {
  #goneAt: number | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;

  /** `lookAgain` runs when the file is to be looked for once more. */
  constructor(private readonly lookAgain: () => void) {
    noticeNewFiles();
  }

  get isRunning(): boolean {
    return this.#goneAt !== null;
  }

  /** The file is there, or nobody needs it any more. */
  end(): void {
    clearTimeout(this.#timer);
    this.#goneAt = null;
  }

  /**
   * "moved": it has another path, which the whole page has been told. "sought": it may still turn up, and is looked for
   * again. "deleted": it didn't. Whoever `isLeaving` can't wait for that.
   */
  look(file: OpenFile, isLeaving: boolean): 'moved' | 'sought' | 'deleted' {
    this.#goneAt ??= Date.now();
    const goneForMs = Date.now() - this.#goneAt;
    const waitMs = isLeaving ? 0 : newsDelayMs - goneForMs;
    // A busy host may tell of the new name only later.
    if (goneForMs <= longestMoveMs) refreshTree();
    const place = isGone(file.path) ? findMovedFile(file, this.#goneAt, waitMs <= 0) : undefined;
    clearTimeout(this.#timer);
    if (place !== undefined) {
      notifyFileFound(file.path, place);
      this.end();
      return 'moved';
    }
    if (waitMs <= 0) return 'deleted';
    this.#timer = setTimeout(this.lookAgain, waitMs);
    return 'sought';
  }
}

/**
 * The new file that holds what an open one held. With `mayBeChanged` also one that holds most of it, when no other does:
 * somebody may have saved right before. Undefined when it was deleted, or its new name isn't here yet.
 */
function findMovedFile(
  { path: from, texts, hash, isKnown }: OpenFile,
  goneAt: number,
  mayBeChanged: boolean,
): string | undefined {
  const suggested = suggestedPaths.get(from);
  const isNew = suggested !== undefined && distance(appearances.get(suggested), goneAt) <= changedMoveMs;
  if (isNew && isMostlySame(texts[0] ?? '', readText(suggested) ?? '')) return suggested;
  const candidates = [...appearances]
    .map(([path, appearance]) => ({ path, distance: distance(appearance, goneAt) }))
    .filter(({ path, distance }) => distance <= longestMoveMs && fileExtensionOf(path) === fileExtensionOf(from))
    // Conflict copies have the text of a file for other reasons.
    .filter(({ path }) => path !== from && !path.includes('.conflict-'))
    // Notes made from one template hold the same, and a folder may have been moved with all of them.
    .sort((a, b) => strangeness(a.path, from) - strangeness(b.path, from) || a.distance - b.distance)
    .slice(0, candidateLimit)
    .map((candidate) => ({ ...candidate, text: readText(candidate.path) }));
  const same = candidates.find(({ path, distance, text }) => {
    if (hash && readMeta(path)?.hash === hash) return true;
    // Every empty file holds the same.
    if (!text) return text === '' && texts.includes('') && dirName(path) === dirName(from);
    return text === texts[0] || (distance <= changedMoveMs && (texts.includes(text) || isKnown?.(text) === true));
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

/** How long before or after a file went another one came. */
function distance(appearance: Appearance | undefined, goneAt: number): number {
  return appearance ? Math.max(0, appearance.first - goneAt, goneAt - appearance.last) : Number.POSITIVE_INFINITY;
}

function strangeness(path: string, from: string): number {
  return baseName(path) === baseName(from) ? 0 : dirName(path) === dirName(from) ? 1 : 2;
}

function readText(path: string): string | null {
  return withFallback(() => vaultStore().readText(path), null);
}

function isMostlySame(before: string, after: string): boolean {
  const deleted = diffLines(before, after).reduce((sum, { from, to }) => sum + to - from, 0);
  return 4 * (before.length - deleted) >= 3 * Math.max(before.length, after.length);
}

/**
 * Tells the page of such a move as of one of its own. Where the file's folder is gone as well, that was moved, and the file
 * in it perhaps renamed.
 */
function notifyFileFound(from: string, to: string): void {
  let [folder, place] = [dirName(from), dirName(to)];
  if (folder === place || !isFolderGone(folder)) {
    notifyPathMoved(from, to);
    return;
  }
  while (baseName(folder) === baseName(place) && isFolderGone(dirName(folder)))
    [folder, place] = [dirName(folder), dirName(place)];
  notifyPathMoved(folder, place);
  const moved = movedPath(from, folder, place);
  if (moved !== to) notifyPathMoved(moved, to);
}

/** By the tree, which was just read: a host may know only files by `exists`. */
function isFolderGone(path: string): boolean {
  return path !== '' && !folderPathSet.peek().has(path);
}

/** Whether the host says that there is no such file. One that can't answer now has not said so. */
export function isGone(path: string): boolean {
  return withFallback(() => path !== '' && !vaultStore().exists(path), false);
}
