import { isCodePath } from '../../bridge/fileKind';
import type { VaultEntry } from '../../bridge/records/vault';
import { matchesAnyGlob } from '../../shared/text/globs';
import { preferences } from '../settings/preferences';

/** Whether the settings leave an entry out of the lists of files: the explorer, the search and what changed last. */
export function isHiddenEntry({ path, kind }: VaultEntry): boolean {
  const { hideAssets, hiddenPaths } = preferences.value;
  return (hideAssets && kind === 'asset' && !isCodePath(path)) || matchesAnyGlob(hiddenPaths, path);
}
