import type { NoteMeta } from '../../bridge/records/vault';
import { isOneOf } from '../../shared/recordRules';
import { folderViewOf } from '../../state/explorer/layoutEntries';
import { preferences } from '../../state/settings/preferences';
import { currentNoteMeta } from '../../state/vault/currentNoteMeta';

const widths = ['normal', 'wide', 'full'] as const;

/** How wide a text may run. */
export type PageWidth = (typeof widths)[number];

/** The width that a note asks for in its properties; null when it asks for none. */
function frontmatterWidth(meta: NoteMeta | null): PageWidth | null {
  const value = meta?.frontmatter.orvu_width;
  return value?.t === 'text' && isOneOf(widths, value.v) ? value.v : null;
}

/** The width chosen for a folder's page, else the one for all folders; null when that is left to the reading width. */
function pageWidthOfFolder(folder: string, setting: PageWidth | 'inherit'): PageWidth | null {
  return folderViewOf(folder)?.width ?? (setting === 'inherit' ? null : setting);
}

/** The width of a note's page: its own, else its folder page's, else what the user prefers. Follows all three. */
export function noteWidth(path: string, folder: string | undefined): PageWidth {
  const { folderPageWidth, readingWidth } = preferences.value;
  const ofFolder = folder === undefined ? null : pageWidthOfFolder(folder, folderPageWidth);
  return frontmatterWidth(currentNoteMeta(path)) ?? ofFolder ?? readingWidth;
}
