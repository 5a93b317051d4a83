import { computed, effect, type ReadonlySignal, signal } from '@preact/signals';
import { designSystemOfPath, listDesignSystems } from '../../bridge/indexLookups';
import type { DesignSystem } from '../../bridge/records/vault';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { baseName } from '../../shared/pathParts';
import { withFallback } from '../../shared/withFallback';
import { preferences } from '../settings/preferences';
import { cacheUntilChange } from './cacheUntilChange';

/** Any of these makes its folder a design system. */
const designSystemFileNames: readonly string[] = ['system.css', 'system.js', 'GUIDELINES.md'];

/** The host reads the preference from its file, which is written a little later than it changes. */
const preferenceDelayMs = 1000;

const revision = signal(0);
let lastList: readonly DesignSystem[] = [];

/** Goes up when the vault's design systems, or the choice among them, may have changed. */
export const designSystemsRevision: ReadonlySignal<number> = revision;

export function invalidateDesignSystems(): void {
  revision.value = revision.peek() + 1;
}

const listOf = cacheUntilChange(listDesignSystems, () => revision.value);
const systemOf = cacheUntilChange(designSystemOfPath, () => revision.value);

/** The folders that style the vault's own pages. Follows `designSystemsRevision`. */
export function designSystemsList(): readonly DesignSystem[] {
  revision.value;
  lastList = withFallback(() => listOf(''), []);
  return lastList;
}

/** The one that applies to a path, or null. Follows `designSystemsRevision`. */
export function designSystemForPath(path: string): DesignSystem | null {
  revision.value;
  return withFallback(() => systemOf(path), null);
}

function isInsideDesignSystem(path: string): boolean {
  return lastList.some(({ dir }) => path.startsWith(`${dir}/`));
}

/** Follows the files of design systems and the preference that names one. */
export function startDesignSystems(): void {
  onVaultChanges((events) => {
    if (events.some(({ path }) => designSystemFileNames.includes(baseName(path)) || isInsideDesignSystem(path))) {
      invalidateDesignSystems();
    }
  });
  const preferred = computed(() => preferences.value.designSystem);
  let known = preferred.peek();
  effect(() => {
    if (preferred.value === known) return;
    known = preferred.value;
    const timer = setTimeout(invalidateDesignSystems, preferenceDelayMs);
    return () => clearTimeout(timer);
  });
}
