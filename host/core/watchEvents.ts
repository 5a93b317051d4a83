import type { WatchEvent } from '../../src/bridge/records/vault';
import { schedule } from './schedule';
import type { Vault } from './vault';

const gatherMs = 50;

/** Tells pages what changed, many changes at once; only the last event of each path. */
export function reportChanges(vault: Vault, report: (events: readonly WatchEvent[]) => void): void {
  const waiting = new Map<string, WatchEvent>();
  vault.onChanges((changes) => {
    if (waiting.size === 0) {
      schedule(gatherMs, () => {
        const events = [...waiting.values()];
        waiting.clear();
        report(events);
      });
    }
    for (const change of changes) {
      waiting.delete(change.path);
      waiting.set(change.path, change);
    }
  });
}
