import type { FileStat } from '../host';
import { type FileFacts, noFacts } from '../index/fileFacts';
import { isShown, type NoteIndex } from '../index/noteIndex';
import type { Vault } from '../vault';

/** A file as views see it. */
export interface FileRow {
  readonly path: string;
  readonly stat: FileStat;
  readonly facts: FileFacts;
  /** Local date-times, written when they are first asked for. */
  created: string | null;
  changed: string | null;
}

/** Every file that isn't hidden. */
export interface FileRows {
  /** By path. */
  readonly all: readonly FileRow[];
  readonly byPath: ReadonlyMap<string, FileRow>;
}

/** Null after a change. */
const known = new WeakMap<Vault, FileRows | null>();

/** The rows of a vault, gathered once after each change. */
export function fileRows(vault: Vault, index: NoteIndex): FileRows {
  if (!known.has(vault)) vault.onChanges(() => known.set(vault, null));
  const rows = known.get(vault) ?? gather(vault, index);
  known.set(vault, rows);
  return rows;
}

function gather(vault: Vault, index: NoteIndex): FileRows {
  const byPath = new Map<string, FileRow>();
  const add = (path: string, stat: FileStat, facts: FileFacts) => {
    byPath.set(path, { path, stat, facts, created: null, changed: null });
  };
  for (const { meta, stat, facts } of index.notes()) add(meta.path, stat, facts);
  for (const [path, stat] of vault.all()) {
    if (!stat.folder && !byPath.has(path) && isShown(path)) add(path, stat, noFacts);
  }
  return { all: [...byPath.values()].sort((a, b) => (a.path < b.path ? -1 : 1)), byPath };
}
