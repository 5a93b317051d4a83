import { batch, computed, type ReadonlySignal, signal } from '@preact/signals';
import { keepSameList, stableList } from '../shared/sameItems';
import { errorText } from './hostErrors';
import type { VaultEntry } from './records/vault';
import { currentVault } from './vaultSettings';
import { vaultStore } from './vaultStore';

/** The open vault's folder as an absolute path, or null. */
export function vaultPath(): string | null {
  return currentVault()?.path ?? null;
}

const tree = signal<readonly VaultEntry[]>([]);
const noteCount = signal(0);
const lastError = signal<string | null>(null);

/** Entries at the top of the vault. Entries that say the same after a refresh stay the same objects. */
export const vaultTree: ReadonlySignal<readonly VaultEntry[]> = tree;

export const vaultNoteCount: ReadonlySignal<number> = noteCount;

/** One line on what went wrong with the vault last, until it can be read again. The host shows each new one. */
export const vaultError: ReadonlySignal<string | null> = lastError;

export function reportVaultError(error: unknown): void {
  lastError.value = errorText(error);
}

export function clearVaultError(): void {
  lastError.value = null;
}

/** Reads the whole tree again. When the host refuses, the old one stays and `vaultError` says why. */
export function refreshTree(): void {
  batch(() => {
    try {
      const store = vaultStore();
      tree.value = keepEntries(tree.peek(), store.tree());
      noteCount.value = store.stats().notes;
      lastError.value = null;
    } catch (error) {
      reportVaultError(error);
    }
  });
}

/** Every file, folder by folder, in the order of the tree. */
export const vaultFiles = stableList(() => filesIn(tree.value, []));

/** Paths of all folders, each before the folders in it. */
export const vaultFolders = stableList(() => foldersIn(tree.value, []));

/** Paths of all files, in the same order. */
export const vaultFilePaths = stableList(() => vaultFiles.value.map((entry) => entry.path));

export const filePathSet: ReadonlySignal<ReadonlySet<string>> = computed(() => new Set(vaultFilePaths.value));

export const folderPathSet: ReadonlySignal<ReadonlySet<string>> = computed(() => new Set(vaultFolders.value));

function filesIn(entries: readonly VaultEntry[], files: VaultEntry[]): readonly VaultEntry[] {
  for (const entry of entries) {
    if (entry.is_dir) filesIn(entry.children, files);
    else files.push(entry);
  }
  return files;
}

function foldersIn(entries: readonly VaultEntry[], folders: string[]): readonly string[] {
  for (const entry of entries) {
    if (!entry.is_dir) continue;
    folders.push(entry.path);
    foldersIn(entry.children, folders);
  }
  return folders;
}

/** The fresh entries, with the old object in place of each that says the same, down to whole unchanged folders. */
function keepEntries(old: readonly VaultEntry[], fresh: readonly VaultEntry[]): readonly VaultEntry[] {
  let oldByPath: ReadonlyMap<string, VaultEntry> | undefined;
  const entries = fresh.map((entry, index) => {
    // Nearly all entries stand where they stood. Only a folder that gained or lost some needs the map.
    let before = old[index];
    if (before?.path !== entry.path) {
      oldByPath ??= new Map(old.map((known) => [known.path, known]));
      before = oldByPath.get(entry.path);
    }
    return before ? keepEntry(before, entry) : entry;
  });
  return keepSameList(old, entries);
}

function keepEntry(old: VaultEntry, fresh: VaultEntry): VaultEntry {
  const children = fresh.is_dir && old.is_dir ? keepEntries(old.children, fresh.children) : fresh.children;
  const same =
    old.is_dir === fresh.is_dir &&
    old.kind === fresh.kind &&
    old.mtime_ms === fresh.mtime_ms &&
    (!fresh.is_dir || old.children === children);
  return same ? old : { ...fresh, children };
}
