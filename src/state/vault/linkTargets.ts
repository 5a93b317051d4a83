import { vaultStore } from '../../bridge/vaultStore';
import { linkKey } from '../../shared/text/linkText';
import { cacheUntilChange } from './cacheUntilChange';

/** A host may resolve by more than paths, such as a note's aliases: any change can give a link another target. */
const pathOf = cacheUntilChange((key) => vaultStore().resolveTarget(key));

/** The file that a link of a note leads to; null when there is none. Heading and alias don't matter. */
export function resolveLinkTarget(text: string): string | null {
  const key = linkKey(text);
  return key === '' ? null : pathOf(key);
}
