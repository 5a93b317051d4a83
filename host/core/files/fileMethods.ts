/*
 * Builds the table of calls and requests through which the page works with the files of a vault.
 * Reading, writing and listing go straight to `vault`, which the methods share with `index`, while
 * moves and rescans must keep the two in step. Trash and conflict copies get their place from the
 * same check for taken names, so neither lands on an existing file.
 */
import type { FileCalls, FileRequests, ThumbInfo, VaultConfig, VaultEntry } from '../../../src/bridge/records/vault';
import { baseName } from '../../../src/shared/pathParts';
import { fromBase64, toBase64 } from '../base64';
import { followFolder, followLinks } from '../bases/followInBases';
import { sha256Hex } from '../contentHash';
import { failure } from '../failures';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { followMove } from '../index/followMove';
import { settingsFile } from '../settingsFile';
import { checkedFilePath } from '../vaultPath';
import { conflictCopyPath } from './conflictCopies';
import { freePath } from './freeName';
import { reconcile } from './reconcile';
import { readVaultFolders, vaultFoldersFile } from './vaultFolders';

const trashFolder = '.orvu/trash';
const thumbsFolder = '.orvu/thumbs';

/** Files and folders: reading, writing, moving, listing, and what to do when two changed the same text. */
export function fileMethods({ vault, index, options }: HostContext): MethodTable {
  const folders = settingsFile(vault, vaultFoldersFile, readVaultFolders);
  // A host may bring its own hash function; `sha256Hex` steps in where it doesn't.
  const sha256 = options.sha256 ?? sha256Hex;
  const isTaken = (path: string) => vault.stat(path) !== null;

  return {
    exists(path: string): boolean {
      // A path that makes `stat` throw counts as absent here, while the other users of `isTaken`
      // let the error through.
      try {
        return isTaken(path);
      } catch {
        return false;
      }
    },
    readText: (path: string): string => vault.text(path),
    read: (path: string): string => toBase64(vault.bytes(path)),
    write: (path: string, content: string | { readonly base64: string }, expected?: string) => ({
      hash: vault.write(path, typeof content === 'string' ? content : fromBase64(content.base64), expected),
    }),
    createDir: (path: string) => vault.makeFolder(path),
    movePath(from: string, to: string): void {
      // Has to come before the move; the function it returns is called only once the file lies at
      // `to`.
      const linksFollow = followMove(index, vault, from, to);
      // Asked before the move too, since afterwards nothing is left at `from` to tell a folder by.
      const isFolder = vault.entry(from)?.folder;
      // On a full disk the links would be dead for good.
      vault.together(() => {
        vault.move(from, to);
        followLinks(vault, index, linksFollow());
        if (isFolder) followFolder(vault, from, to);
      });
    },
    trash(path: string): string {
      // Only the base name is kept: `a/Tea.md` goes to `.orvu/trash/Tea.md`, and a second one to
      // `.orvu/trash/Tea 2.md`.
      const place = freePath(trashFolder, baseName(checkedFilePath(path)), isTaken);
      vault.move(path, place);
      return place;
    },
    tree: () => vault.entries(),
    stats: () => ({ notes: countNotes(vault.entries()) }),
    vaultConfig(): VaultConfig {
      const { eventsFolder, dailyFolder, dailyFormat, dailyTemplate } = folders();
      return { eventsFolder, dailyFolder, dailyFormat, dailyTemplate };
    },
    attachmentsDir: () => folders().attachmentsFolder,
    templatesDir: () => folders().templatesFolder,
    conflictSidecar(path: string, text: string, _hash: unknown, origin: string): string {
      const copy = conflictCopyPath(path, origin, isTaken);
      vault.write(copy, text, '');
      return copy;
    },
    reconcile,
    reindexPath: (path: string) => vault.look([path]),
    thumbLookup(path: string): ThumbInfo {
      const name = `${vault.hash(path)}.webp`;
      return { name, hit: isTaken(`${thumbsFolder}/${name}`) };
    },
    thumbPut(name: string, bytes: string): void {
      // A slash would lead the path out of the folder itself, where `thumbLookup` doesn't look.
      if (name.includes('/')) throw failure(`${name} is not a file name`);
      vault.write(`${thumbsFolder}/${name}`, fromBase64(bytes));
    },
    'host.sha256': (bytes: string): string => sha256(fromBase64(bytes)),
    async 'host.rescan'(full = false): Promise<void> {
      // The vault is compared with the disk first, so that the index then works from the renewed
      // list.
      await vault.rescan(full);
      await index.indexAll(full);
    },
  } satisfies Answers<FileCalls, FileRequests>;
}

function countNotes(entries: readonly VaultEntry[]): number {
  // Whatever isn't `md` adds what its children hold: a folder with two notes and a sheet gives 1 +
  // 1 + 0 = 2.
  return entries.reduce((notes, { kind, children }) => notes + (kind === 'md' ? 1 : countNotes(children)), 0);
}
