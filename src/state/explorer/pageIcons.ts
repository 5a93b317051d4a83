import { frontmatterText } from '../../bridge/frontmatterValues';
import { folderNotePath } from '../../bridge/paths';
import type { NoteMeta } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import { folderIconFor } from '../../shared/icons/folderIcon';
import { baseName } from '../../shared/pathParts';
import { wikilinkTargetOf } from '../../shared/text/linkText';
import { answerOrToast } from '../../shared/toast/toast';
import { preferences } from '../settings/preferences';
import { currentNoteMeta } from '../vault/currentNoteMeta';
import { resolveLinkTarget } from '../vault/linkTargets';
import { invalidateSchema } from '../vault/revisions';
import { coverOf, iconOf, setIcon, storeCover } from './layoutEntries';

type Source = 'explorer' | 'frontmatter' | null;
type Frontmatter = NoteMeta['frontmatter'];

/** What a page wears at its head, and where each comes from. */
export interface IconAndCover {
  readonly icon: string | null;
  /** Null also for the icon that a folder has by its name. */
  readonly iconSource: Source;
  /** A vault path. */
  readonly cover: string | null;
  /** The height in the picture that stays in sight, from 0 to 100. */
  readonly coverY: number;
  readonly coverSource: Source;
  /** The note whose properties count: for a folder, its own note. */
  readonly fmPath: string | null;
}

/** The middle of a cover. */
export const defaultCoverY = 50;

/** Keeps a cover's focus inside the picture. */
export function clampCoverY(y: number): number {
  return Math.min(100, Math.max(0, y));
}

/** The icon and cover of a page, from the explorer layout first, then from the note's properties. Follows both. */
export function iconAndCover(path: string, isDir: boolean): IconAndCover {
  const fmPath = isDir ? folderNotePath(path) : path;
  const frontmatter = () => (fmPath === null ? {} : (currentNoteMeta(fmPath)?.frontmatter ?? {}));
  return { ...pageIcon(path, isDir, frontmatter), ...pageCover(path, frontmatter, fmPath ?? ''), fmPath };
}

function pageIcon(
  path: string,
  isDir: boolean,
  frontmatter: () => Frontmatter,
): Pick<IconAndCover, 'icon' | 'iconSource'> {
  const stored = iconOf(path);
  if (stored) return { icon: stored, iconSource: 'explorer' };
  const [, sticker] = /^lucide\/\/(.+)/s.exec(frontmatterText(frontmatter().sticker) ?? '') ?? [];
  if (sticker) return { icon: sticker, iconSource: 'frontmatter' };
  return { icon: isDir && preferences.value.folderIconAuto ? folderIconFor(baseName(path)) : null, iconSource: null };
}

function pageCover(
  path: string,
  frontmatter: () => Frontmatter,
  notePath: string,
): Pick<IconAndCover, 'cover' | 'coverY' | 'coverSource'> {
  const stored = coverOf(path);
  if (stored) return { cover: stored.path, coverY: stored.y, coverSource: 'explorer' };
  const { banner, banner_y: y } = frontmatter();
  const cover = resolveLinkTarget(wikilinkTargetOf(frontmatterText(banner) ?? ''), notePath);
  if (cover === null) return { cover, coverY: defaultCoverY, coverSource: null };
  return { cover, coverY: y?.t === 'number' ? clampCoverY(y.v) : defaultCoverY, coverSource: 'frontmatter' };
}

/** Takes a page's icon away where it came from. */
export function removeNoteIcon({ iconSource, fmPath }: IconAndCover, path: string): void {
  if (iconSource === 'explorer') setIcon(path, null);
  if (iconSource === 'frontmatter' && fmPath) removeProperties(fmPath, ['sticker'], 'Could not remove the icon');
}

/** Takes a page's cover away where it came from. */
export function removeCover({ coverSource, fmPath }: IconAndCover, path: string): void {
  if (coverSource === 'explorer') storeCover(path, null);
  if (coverSource === 'frontmatter' && fmPath) {
    removeProperties(fmPath, ['banner', 'banner_y'], 'Could not remove the cover');
  }
}

function removeProperties(note: string, keys: readonly string[], failure: string): void {
  answerOrToast(failure, () => {
    for (const key of keys) vaultStore().propRemove(note, key);
  });
  invalidateSchema(note);
}

/** Moves the focus of a page's cover. One that the properties name is in the layout from then on. */
export function setCoverPosition(path: string, isDir: boolean, y: number): void {
  const { cover } = iconAndCover(path, isDir);
  if (cover !== null) storeCover(path, { path: cover, y: clampCoverY(Math.round(y)) });
}
