import { computed, type ReadonlySignal, type Signal, signal } from '@preact/signals';
import type { TaskActivityEntry } from '../../bridge/records/tasks';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { BoundedCache } from '../../shared/boundedCache';
import { withFallback } from '../../shared/withFallback';
import { taskRevision } from '../../state/tasks/taskMap';
import { schemaRevision } from '../../state/vault/revisions';

type ActivityList = ReadonlySignal<readonly TaskActivityEntry[]>;

const activityFolder = '.orvu/activity/';

const logs = new BoundedCache<string, { readonly log: ActivityList; readonly poke: Signal<number> }>(64);

/** An id is free text of a note, and the host names a file by it. */
function hasLog(id: string): boolean {
  return !/^\.{0,2}$|[/\\\p{Cc}]/u.test(id);
}

function poke(id: string): void {
  const entry = logs.get(id);
  if (entry) entry.poke.value += 1;
}

function followLogFiles(): void {
  onVaultChanges((events) => {
    for (const { path } of events) {
      // What a sync has put beside a log belongs to it, and has a longer name.
      for (const id of logs.keys()) if (path.startsWith(activityFolder + id)) poke(id);
    }
  });
}

/** What happened to the task with this id, in the host's order. Empty when the log can't be read. */
export function taskActivityLog(id: string): ActivityList {
  const known = logs.get(id);
  if (known) return known.log;
  if (logs.size === 0) followLogFiles();
  const poked = signal(0);
  const log = computed(() => {
    void [schemaRevision.value, taskRevision.value, poked.value];
    return hasLog(id) ? withFallback(() => vaultStore().activityRead(id), []) : [];
  });
  logs.set(id, { log, poke: poked });
  return log;
}

/** Adds a comment to a task's log. Throws when it was not stored. */
export function addTaskComment(id: string, text: string): void {
  if (!hasLog(id)) throw new Error(`"${id}" can't name an activity log`);
  vaultStore().activityComment(id, text);
  poke(id);
}
