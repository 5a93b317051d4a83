import {
  appendFileSync,
  lstatSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  realpathSync,
  renameSync,
  type Stats,
  statSync,
} from 'node:fs';
import { join, relative, sep } from 'node:path';
import { baseName, dirName, joinPath } from '../../src/shared/pathParts';
import { failure, notFound } from '../core/failures';
import type { NamedStat, VaultFiles } from '../core/host';
import { CreationTimes } from './creationTimes';
import { errorCode, withDiskErrors } from './diskErrors';
import { FolderWatch } from './folderWatch';
import { removeUnfinished, replaceFile } from './replaceFile';

const absent = new Set(['ENOENT', 'ENOTDIR', 'ENAMETOOLONG', 'ELOOP']);

/** How long a folder counts as checked: hardly longer than passes anyway between the check of a path and its use. */
const checkedMs = 10;

export interface FolderFiles extends VaultFiles {
  /** The real place of a file or folder, or null when it isn't there or a link leads it out of the vault. */
  placeOf(path: string): string | null;
  /** Stops watching. */
  close(): void;
}

interface Found {
  readonly place: string;
  readonly stats: Stats;
  readonly isLink: boolean;
}

/**
 * A real folder as a vault. Links in it are followed as long as they stay in the folder. Whatever our host reads and writes
 * there goes through here: the folder may come from a stranger.
 */
export function folderFiles(folder: string): FolderFiles {
  const root = realpathSync(folder);
  const disk = statSync(root).dev;
  const checked = new Map<string, { readonly place: string; readonly until: number }>();
  let report: (paths: readonly string[]) => void = () => {};
  const watch = new FolderWatch(root, (places) =>
    report(places.map((place) => relative(root, place).split(sep).join('/'))),
  );

  function placeOf(path: string): string | null {
    if (!isAllowedPath(path)) return null;
    try {
      const place = realpathSync.native(join(root, path));
      return place === root || place.startsWith(root + sep) ? place : null;
    } catch (error) {
      // Where a link leads may be closed to us. It is no place in the vault then.
      if (errorCode(error) === 'EACCES' && statsAt(join(root, path))?.isSymbolicLink()) return null;
      if (!absent.has(errorCode(error) ?? '')) throw error;
      mustBeThere();
      return null;
    }
  }

  /**
   * Otherwise a disk that was unplugged would look like a vault whose files were all deleted. It may leave an empty folder
   * behind.
   */
  function mustBeThere(): void {
    if (statsAt(root)?.dev !== disk) throw failure('the folder of this vault is not there any more');
  }

  /** Where a folder lies on the disk, kept for a moment: its files are often asked for one after the other. */
  function folderPlace(path: string): string | null {
    const now = Date.now();
    const known = checked.get(path);
    if (known && now < known.until) return known.place;
    const place = placeOf(path);
    if (place) checked.set(path, { place, until: now + checkedMs });
    return place;
  }

  /** A file or folder with its real place. Most are no links and lie in a folder that was just checked. */
  function find(path: string): Found | null {
    const folder = path !== '' && isAllowedPath(path) && folderPlace(dirName(path));
    return (folder && findIn(folder, baseName(path))) || findLinked(path);
  }

  function findLinked(path: string): Found | null {
    const place = placeOf(path);
    const stats = place && statsAt(place);
    return stats ? { place, stats, isLink: path !== '' } : null;
  }

  /** Where a name lies or may be put, its folder made when missing. A link there is not followed. */
  function spotOf(path: string): string {
    const folder = dirName(path);
    if (folder !== '' && !placeOf(folder)) mkdirSync(free(spotOf(folder), folder), { recursive: true });
    return join(placeOf(folder) ?? root, baseName(path));
  }

  function read(path: string): Uint8Array {
    const found = find(path);
    if (!found || !isListable(found)) throw notFound(path);
    return readFileSync(found.place);
  }

  /** Other writes replace a file. This one goes into what lies there, so that can be no link, and no pipe either. */
  function append(path: string, text: string): void {
    const place = spotOf(path);
    if (statsAt(place)?.isFile() === false) throw failure(`${path} is no plain file`);
    appendFileSync(place, text);
  }

  const created = new CreationTimes({ read, append });

  function statOf(path: string, stats: Stats): NamedStat {
    return {
      name: baseName(path),
      folder: stats.isDirectory(),
      size: stats.size,
      changed: stats.mtimeMs,
      created: Math.min(created.get(path), stats.birthtimeMs || stats.mtimeMs),
      inode: stats.ino,
    };
  }

  function stat(path: string): NamedStat | null {
    return withDiskErrors(path, 'found', () => {
      const found = find(path);
      if (!found) created.drop(path);
      return found && isListable(found) ? statOf(path, found.stats) : null;
    });
  }

  function statIn(place: string, path: string, name: string): NamedStat | null {
    const found = findIn(place, name) ?? findLinked(path);
    return found && isListable(found) ? statOf(path, found.stats) : null;
  }

  return {
    stat,
    placeOf,
    list: (folder) =>
      withDiskErrors(folder, 'listed', () => {
        const place = placeOf(folder);
        if (!place) return [];
        watch.add(place);
        const names = readdirSync(place);
        if (names.length === 0) mustBeThere();
        removeUnfinished(place, names);
        return names.map((name) => statIn(place, joinPath(folder, name), name)).filter((found) => found !== null);
      }),
    read: (path) => withDiskErrors(path, 'read', () => read(path)),
    write: (path, bytes, lastCheck) =>
      withDiskErrors(path, 'written', () => {
        const before = stat(path);
        const written = replaceFile(placeOf(path) ?? free(spotOf(path), path), bytes, lastCheck);
        if (before) created.keep(path, before.created);
        return statOf(path, written);
      }),
    makeFolder: (path) =>
      withDiskErrors(
        path,
        'made',
        () => void mkdirSync(placeOf(path) ?? free(spotOf(path), path), { recursive: true }),
      ),
    move: (from, to) =>
      withDiskErrors(from, 'moved', () => {
        renameSync(spotOf(from), free(spotOf(to), to));
        checked.clear();
        created.moved(from, to);
      }),
    onOutsideChange(listener) {
      report = listener;
    },
    close: () => watch.close(),
  };
}

/** Null for a link, too. */
function findIn(folder: string, name: string): Found | null {
  const place = folder + sep + name;
  const stats = statsAt(place);
  return stats && !stats.isSymbolicLink() ? { place, stats, isLink: false } : null;
}

/**
 * Reading a pipe or a device could block for ever. And what a linked folder holds has its own place in the vault, while
 * following the link could go round in circles.
 */
function isListable({ stats, isLink }: Found): boolean {
  return stats.isFile() || (stats.isDirectory() && !isLink);
}

/** Null also for what can't be there, such as a file in a file. */
function statsAt(place: string): Stats | null {
  try {
    return lstatSync(place, { throwIfNoEntry: false }) ?? null;
  } catch (error) {
    if (absent.has(errorCode(error) ?? '')) return null;
    throw error;
  }
}

/** Keeps what would replace a link: to the vault, one that leads nowhere or elsewhere looks like nothing at all. */
function free(place: string, path: string): string {
  if (!isAllowedPath(path)) throw failure(`Windows allows no file to be called ${baseName(path)}`);
  if (statsAt(place)?.isSymbolicLink()) throw failure(`${path} leads out of the vault`);
  return place;
}

/** Windows takes these for something else: "a.md:x" is a hidden part of a.md, "con.md" the console, and "a." the same as "a". */
const refused = /[<>:"|?*\p{Cc}]|[. ]$|^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/iu;

/** Whether files can have the names of a path. Only Windows has anything against them. */
export function isAllowedPath(path: string, platform: NodeJS.Platform = process.platform): boolean {
  return platform !== 'win32' || !path.split('/').some((name) => refused.test(name));
}
