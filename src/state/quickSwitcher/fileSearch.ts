import { computed } from '@preact/signals';
import { stripNoteExtension } from '../../bridge/noteNames';
import type { VaultEntry } from '../../bridge/records/vault';
import { vaultFiles } from '../../bridge/vaultTree';
import { type FuzzyMatch, fuzzyBest, fuzzyScore, fuzzyText } from '../../shared/text/fuzzyScore';
import { isHiddenEntry } from '../explorer/hiddenFiles';
import { allTasks } from '../tasks/taskMap';
import { workspaceState } from '../workspaceState';

/** A file that was found, with its bonus in the score. */
export interface SwitcherRow extends FuzzyMatch {
  readonly path: string;
  readonly kind: VaultEntry['kind'];
}

/** What can be found, ready to be searched until the vault or the settings change. */
const searchable = computed(() =>
  vaultFiles.value
    .filter((file) => !isHiddenEntry(file))
    .map(({ path, kind }) => ({ path, kind, ...fuzzyText(stripNoteExtension(path), path.length) })),
);

const taskIdQueryPattern = /^[a-z][a-z0-9]*-\d+$/;

/** The row for the task whose id is the query, if its note can be found at all. */
function taskRowFor(query: string): SwitcherRow | null {
  const wanted = query.trim().toLowerCase();
  const task = taskIdQueryPattern.test(wanted) && allTasks.value.find(({ id }) => id?.toLowerCase() === wanted);
  const file = task && searchable.value.find(({ path }) => path === task.path);
  return file ? { path: file.path, kind: file.kind, ranges: [], score: 0 } : null;
}

/** Finds files by letters of their names or paths, best first. Those used lately come earlier, a task named by its id first. */
export function quickSwitcherSearch(
  query: string,
  limit = 60,
  accepts: (path: string) => boolean = () => true,
): readonly SwitcherRow[] {
  const files = searchable.value;
  const bonus = (index: number) => {
    const path = files[index]?.path ?? '';
    return accepts(path) ? mruRank(path) : null;
  };
  const rows = fuzzyBest(query, files, limit, bonus).flatMap((index) => {
    const file = files[index];
    const match = file && fuzzyScore(query, stripNoteExtension(file.path));
    if (!match) return [];
    return { path: file.path, kind: file.kind, ranges: match.ranges, score: match.score + mruRank(file.path) };
  });
  const task = taskRowFor(query);
  if (!task || !accepts(task.path)) return rows;
  const first = rows.find(({ path }) => path === task.path) ?? task;
  return [first, ...rows.filter((row) => row !== first)].slice(0, limit);
}

let mruRanks: ReadonlyMap<string, number> | null = null;

/** The bonus of a file for having been used lately, as things stood at the first search. */
function mruRank(path: string): number {
  // A path that is listed twice counts where it stands first, which is set last.
  mruRanks ??= new Map(
    workspaceState()
      .mru.map((used, place) => [used, 60 - place] as const)
      .reverse(),
  );
  return mruRanks.get(path) ?? 0;
}
