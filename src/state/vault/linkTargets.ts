import { vaultStore } from '../../bridge/vaultStore';
import { linkKey } from '../../shared/text/linkText';
import { keepUntilChange } from './keepUntilChange';

const pathOf = keepUntilChange((key) => vaultStore().resolveTarget(key));

/** The file that a link of a note leads to; null when there is none. Heading and alias don't matter. */
export function resolveLinkTarget(text: string): string | null {
  const key = linkKey(text);
  return key === '' ? null : pathOf(key);
}
