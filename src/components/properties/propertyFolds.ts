import { type ReadonlySignal, signal } from '@preact/signals';
import { isAtOrUnder, movedPath } from '../../shared/pathParts';
import { onPathMoved, onPathTrashed } from '../../state/files/pathMoves';
import { type Fold, maxPropertyFolds } from '../../state/settings/compoundPreferences';
import { patchPreferences, preferences } from '../../state/settings/preferences';

type FoldEntry = readonly [path: string, fold: Fold];

const byKeyboard = signal(false);

/** Whether the last fold was made with a key: that one isn't animated. */
export const foldedByKeyboard: ReadonlySignal<boolean> = byKeyboard;

const entries = (): FoldEntry[] => Object.entries(preferences.peek().propertiesFolds);

function store(folds: readonly FoldEntry[]): void {
  patchPreferences({ propertiesFolds: Object.fromEntries(folds.slice(-maxPropertyFolds)) });
}

/** Whether a note shows its properties in rows. Follows the preferences. */
export function propertiesExpanded(path: string, usual: Fold): boolean {
  return (preferences.value.propertiesFolds[path] ?? usual) === 'expanded';
}

/** Folds or opens a note's properties. Only notes that differ from the usual are remembered, the latest last. */
export function setPropertiesExpanded(
  path: string,
  expanded: boolean,
  trigger: 'pointer' | 'keyboard',
  usual: Fold = preferences.peek().propertiesOpen,
): void {
  const fold = expanded ? 'expanded' : 'collapsed';
  const folds = entries().filter(([other]) => other !== path);
  if (fold !== usual) folds.push([path, fold]);
  byKeyboard.value = trigger === 'keyboard';
  store(folds);
}

/** Lets the folds of a note, or of all notes in a folder, follow a move. */
function carryPropertyFolds(from: string, to: string): void {
  const folds = entries();
  if (!folds.some(([path]) => isAtOrUnder(path, from))) return;
  store(folds.map(([path, fold]) => [movedPath(path, from, to), fold]));
}

/** Drops the folds at or under a path. */
function forgetPropertyFolds(place: string): void {
  const folds = entries();
  const kept = folds.filter(([path]) => !isAtOrUnder(path, place));
  if (kept.length < folds.length) store(kept);
}

/** Called once by the start-up list. */
export function startPropertyFolds(): void {
  onPathMoved(carryPropertyFolds);
  onPathTrashed(forgetPropertyFolds);
}
