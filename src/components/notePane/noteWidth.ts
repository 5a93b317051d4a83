import { computed, type ReadonlySignal } from '@preact/signals';
import { readMeta } from '../../bridge/indexLookups';
import type { NoteMeta } from '../../bridge/records/vault';
import { isOneOf } from '../../shared/recordRules';
import { preferences } from '../../state/settings/preferences';
import { schemaRevision } from '../../state/vault/revisions';

const widths = ['normal', 'wide', 'full'] as const;

/** How wide a text may run. */
export type PageWidth = (typeof widths)[number];

/** The width that a note asks for in its properties; null when it asks for none. */
export function frontmatterWidth(meta: NoteMeta | null): PageWidth | null {
  const value = meta?.frontmatter.orvu_width;
  return value?.t === 'text' && isOneOf(widths, value.v) ? value.v : null;
}

/** The width of a note's page: its own, else what the user prefers. Follows both. */
export function noteWidth(path: string): ReadonlySignal<PageWidth> {
  const own = computed(() => {
    schemaRevision.value;
    return frontmatterWidth(readMeta(path));
  });
  return computed(() => own.value ?? preferences.value.readingWidth);
}
