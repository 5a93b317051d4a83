import { folderPathSet } from '../bridge/vaultTree';
import { flushExplorerLayout } from '../state/explorer/explorerLayout';
import { pageStyleOf, storeCover, storePageStyle } from '../state/explorer/layoutEntries';
import type { PageStyle } from '../state/explorer/layoutFormat';
import { iconAndCover, removeCover } from '../state/explorer/pageIcons';
import { buildExplorerSnapshot } from './explorerSnapshot';
import { isInitialised } from './init';

/** The style of a page as JSON text; "null" when it has none. */
export function pageStyle(path: string): string {
  return JSON.stringify(pageStyleOf(path) ?? null);
}

/** Sets the style of a page; null takes it away. Written at once. */
export function setPageStyle(path: string, style: PageStyle | null): void {
  storePageStyle(path, style);
}

/** Gives a note or a folder a cover; without a picture, takes it away from wherever it is kept. Written at once. */
export function setCover(path: string, picture?: string | null): void {
  if (picture) storeCover(path, { path: picture, y: 50 });
  else removeCover(iconAndCover(path, folderPathSet.peek().has(path)), path);
  flushExplorerLayout();
}

/** What the event "explorer" would bring now, as JSON text; "null" before `init`. */
export function explorerSnapshot(): string {
  return JSON.stringify(isInitialised() ? buildExplorerSnapshot() : null);
}
