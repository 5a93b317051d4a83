import { signal } from '@preact/signals';
import { vaultFiles } from '../../bridge/vaultTree';
import { stableList } from '../../shared/sameItems';
import { onUserStateReload, userState } from '../userState';
import { isHiddenEntry } from './hiddenFiles';

const userStateReloads = signal(0);

/** The files that changed last, the newest first. */
export const recentFiles = stableList(() => {
  userStateReloads.value;
  const { notesOnly, limit } = userState().recents;
  return vaultFiles.value
    .filter((entry) => (!notesOnly || entry.kind === 'md') && !isHiddenEntry(entry))
    .sort((a, b) => b.mtime_ms - a.mtime_ms)
    .slice(0, limit);
});

/** Called once by the start-up list. */
export function startRecentFiles(): void {
  onUserStateReload(() => userStateReloads.value++);
}
