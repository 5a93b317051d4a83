import { computed } from '@preact/signals';
import { readMeta } from '../../bridge/indexLookups';
import type { NoteMeta } from '../../bridge/records/vault';
import { savedTextOf } from '../../editor/autosave/autosave';
import { currentNoteEditor } from '../../editor/currentEditor';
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

const ownWidth = computed(() => {
  schemaRevision.value;
  const note = currentNoteEditor.value;
  // Hardly a note asks, and the host takes longer to say so than it takes to look.
  const mayAsk = note && savedTextOf(note.handle.view)?.includes('orvu_width');
  return mayAsk ? frontmatterWidth(readMeta(note.path)) : null;
});

/** The width of the open note's page: its own, else what the user prefers. Follows both. */
export const noteWidth = computed((): PageWidth => ownWidth.value ?? preferences.value.readingWidth);
