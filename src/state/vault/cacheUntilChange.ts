import { computed } from '@preact/signals';
import { vaultRevision } from '../../bridge/vaultChanges';
import { vaultTree } from '../../bridge/vaultTree';
import { memoize } from '../../shared/memoize';
import { schemaRevision } from './revisions';

/** Follows everything that the host's index knows. */
export function wholeVault(): void {
  vaultRevision.value;
  vaultTree.value;
  schemaRevision.value;
}

/**
 * Asks the host's index once for each key until what `follow` reads has changed. Every call to the host blocks the page,
 * and the editor asks with each keystroke. A failure isn't cached.
 */
export function cacheUntilChange<T>(ask: (key: string) => T, follow: () => unknown = wholeVault): (key: string) => T {
  const answers = computed(() => {
    follow();
    return memoize(ask);
  });
  return (key) => answers.peek()(key);
}
