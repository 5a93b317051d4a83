import { type ReadonlySignal, signal } from '@preact/signals';
import { pageLookOf } from '../../bridge/indexLookups';
import type { PageLook } from '../../bridge/records/vault';
import { withFallback } from '../../shared/withFallback';
import { cacheUntilChange } from './cacheUntilChange';

const revision = signal(0);

/** Goes up when the style of any page may have changed. */
export const pageLooksRevision: ReadonlySignal<number> = revision;

export function invalidatePageLooks(): void {
  revision.value = revision.peek() + 1;
}

const lookOf = cacheUntilChange(pageLookOf, () => revision.value);

/** How a page is set; null when like any other. Follows `pageLooksRevision`. */
export function pageLookFor(path: string): PageLook | null {
  revision.value;
  return withFallback(() => lookOf(path), null);
}

/** The attributes of the page's article. */
export function pageLookAttrs(look: PageLook | null): Readonly<Record<string, string>> {
  return Object.fromEntries(look?.attrs ?? []);
}
