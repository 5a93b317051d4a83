import {
  type Dirent,
  existsSync,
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
import { failure, notFound } from '../core/failures';
import type { NamedStat, VaultFiles } from '../core/host';
import { folderOf, joined, nameOf } from '../core/vaultPath';
import { CreationTimes } from './creationTimes';
import { errorCode, onDisk } from './diskErrors';
import { FolderWatch } from './folderWatch';
import { removeUnfinished, replaceFile } from './replaceFile';

const absent = new Set(['ENOENT', 'ENOTDIR', 'ENAMETOOLONG', 'ELOOP']);

export interface FolderFiles extends VaultFiles {
  /** The real place of a file or folder, or null when it isn't there or a link leads it out of the vault. */
  placeOf(path: string): string | null;
  /** Stops watching and writes what still waits. */
  close(): void;
}

/** A real folder as a vault. Links in it are followed as long as they stay in the folder. */
export function folderFiles(folder: string): FolderFiles {
  const root = realpathSync(folder);
  const created = new CreationTimes(root);
  let report: (paths: readonly string[]) => void = () => {};
  const watch = new FolderWatch(root, (places) =>
    report(places.map((place) => relative(root, place).split(sep).join('/'))),
  );

  function placeOf(path: string): string | null {
    try {
      const place = realpathSync.native(join(root, path));
      return place === root || place.startsWith(root + sep) ? place : null;
    } catch (error) {
      if (!absent.has(errorCode(error) ?? '')) throw error;
      // Otherwise a disk that was unplugged would look like a vault whose files were all deleted.
      if (!existsSync(root)) throw failure('the folder of this vault is not there any more');
      return null;
    }
  }

  /** Where a name lies or may be put, its folder made when missing. A link there is not followed. */
  function spotOf(path: string): string {
    const folder = folderOf(path);
    if (folder !== '' && !placeOf(folder)) mkdirSync(free(spotOf(folder), folder), { recursive: true });
    return join(placeOf(folder) ?? root, nameOf(path));
  }

  function statOf(path: string, stats: Stats | undefined): NamedStat | null {
    // Reading a pipe or a device could block for ever.
    if (!stats?.isFile() && !stats?.isDirectory()) return null;
    return {
      name: nameOf(path),
      folder: stats.isDirectory(),
      size: stats.size,
      changed: stats.mtimeMs,
      created: created.get(path) ?? (stats.birthtimeMs || stats.mtimeMs),
    };
  }

  function stat(path: string): NamedStat | null {
    return onDisk(path, 'found', () => {
      const place = placeOf(path);
      return place ? statOf(path, statSync(place, { throwIfNoEntry: false })) : null;
    });
  }

  function listed(place: string, path: string, entry: Dirent): NamedStat | null {
    if (!entry.isSymbolicLink()) return statOf(path, lstatSync(place + sep + entry.name, { throwIfNoEntry: false }));
    // What a linked folder holds has its own place in the vault, and following it could go round in circles.
    const target = stat(path);
    return target?.folder ? null : target;
  }

  return {
    stat,
    placeOf,
    list: (folder) =>
      onDisk(folder, 'listed', () => {
        const place = placeOf(folder);
        if (!place) return [];
        watch.add(place);
        const entries = readdirSync(place, { withFileTypes: true });
        removeUnfinished(
          place,
          entries.map(({ name }) => name),
        );
        return entries
          .map((entry) => listed(place, joined(folder, entry.name), entry))
          .filter((found) => found !== null);
      }),
    read: (path) =>
      onDisk(path, 'read', () => {
        const place = placeOf(path);
        if (!place) throw notFound(path);
        return readFileSync(place);
      }),
    write: (path, bytes, lastCheck) =>
      onDisk(path, 'written', () => {
        const place = placeOf(path);
        const before = place && stat(path);
        if (before) created.keep(path, before.created);
        replaceFile(place ?? free(spotOf(path), path), bytes, lastCheck);
      }),
    makeFolder: (path) =>
      onDisk(path, 'made', () => void mkdirSync(placeOf(path) ?? free(spotOf(path), path), { recursive: true })),
    move: (from, to) =>
      onDisk(from, 'moved', () => {
        renameSync(spotOf(from), free(spotOf(to), to));
        created.moved(from, to);
      }),
    onOutsideChange(listener) {
      report = listener;
    },
    close() {
      watch.close();
      created.close();
    },
  };
}

/** Keeps what would replace a link: to the vault, one that leads nowhere or elsewhere looks like nothing at all. */
function free(place: string, path: string): string {
  if (lstatSync(place, { throwIfNoEntry: false })?.isSymbolicLink()) throw failure(`${path} leads out of the vault`);
  return place;
}
