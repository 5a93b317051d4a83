import type { FileStat } from '../host';
import { type FileFacts, noFacts } from '../index/fileFacts';
import { isNote, isShown, type NoteIndex } from '../index/noteIndex';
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

interface Gathered extends FileRows {
  readonly all: FileRow[];
  readonly byPath: Map<string, FileRow>;
  /** Where something has happened since. */
  readonly stale: Set<string>;
}

const known = new WeakMap<Vault, Gathered>();

/** Beyond this, gathering all rows is quicker than looking for each. */
const mostRenewed = 50;

/** The rows of a vault. An open view asks after every edit, so edited notes only have their own rows renewed. */
export function fileRows(vault: Vault, index: NoteIndex): FileRows {
  const old = known.get(vault);
  const rows = old && renew(old, index) ? old : gather(vault, index);
  known.set(vault, rows);
  if (old) return rows;
  vault.onChanges((changes) => {
    for (const { path } of changes) if (isShown(path)) known.get(vault)?.stale.add(path);
  });
  return rows;
}

function rowOf(path: string, stat: FileStat, facts: FileFacts): FileRow {
  return { path, stat, facts, created: null, changed: null };
}

/** False when more has happened than that notes were edited. */
function renew({ all, byPath, stale }: Gathered, index: NoteIndex): boolean {
  if (stale.size > mostRenewed) return false;
  for (const path of stale) {
    const [old, note] = [byPath.get(path), isNote(path) && index.file(path)];
    if (!old || !note) return false;
    const row = rowOf(path, note.stat, note.facts);
    all[all.indexOf(old)] = row;
    byPath.set(path, row);
  }
  stale.clear();
  return true;
}

function gather(vault: Vault, index: NoteIndex): Gathered {
  const byPath = new Map<string, FileRow>();
  for (const { meta, stat, facts } of index.notes()) byPath.set(meta.path, rowOf(meta.path, stat, facts));
  for (const [path, stat] of vault.all()) {
    if (!stat.folder && !byPath.has(path) && isShown(path)) byPath.set(path, rowOf(path, stat, noFacts));
  }
  return { all: [...byPath.values()].sort((a, b) => (a.path < b.path ? -1 : 1)), byPath, stale: new Set() };
}
