import { vaultStore } from '../../bridge/vaultStore';
import { vaultFilePaths } from '../../bridge/vaultTree';
import { linkKey } from '../../shared/text/linkText';
import { cacheUntilChange } from './cacheUntilChange';

/** Links name files by their paths alone. So a save, which changes none, needs no question for each link in sight. */
const pathOf = cacheUntilChange(
  (key) => vaultStore().resolveTarget(key),
  () => vaultFilePaths.value,
);

/** The file that a link of a note leads to; null when there is none. Heading and alias don't matter. */
export function resolveLinkTarget(text: string): string | null {
  const key = linkKey(text);
  return key === '' ? null : pathOf(key);
}
