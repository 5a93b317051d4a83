import type { NoteMeta, WatchEvent } from '../../../src/bridge/records/vault';
import { baseName, dirName, pathFromFolder } from '../../../src/shared/pathParts';
import { stripFragment } from '../../../src/shared/text/linkText';
import { entryKind } from '../entryKind';
import { sameStat } from '../fileList';
import type { FileStat } from '../host';
import { schedule } from '../schedule';
import type { Vault } from '../vault';
import { isTracked } from '../vaultPath';
import { boardFacts, type FileFacts, noFacts, noteFacts } from './fileFacts';
import { LinkTargets, linkKey } from './linkTargets';
import { LongNoteCache } from './longNoteCache';

/** A note or a board as the index knows it. */
export interface IndexedFile {
  readonly meta: NoteMeta;
  readonly facts: FileFacts;
  /** What the disk said when the file was read. */
  readonly stat: FileStat;
}

/** How long the index may work before others get their turn. */
const sliceMs = 10;

/**
 * What the host knows of the files' content without reading them again. A file is read when somebody first asks for it,
 * and again after a change; `indexAll` reads the rest in between. Whatever is asked, the answer fits the files as they
 * are at that moment. Hidden files are answered for, but take no part in anything else.
 */
export class NoteIndex {
  private readonly targets = new LinkTargets();
  private readonly files = new Map<string, IndexedFile>();
  private readonly longNotes = new LongNoteCache();
  /** Notes and boards that are new or changed. */
  private readonly unread = new Set<string>();
  /** Files by the keys of their links: whoever may link to a file stands under its key. */
  private readonly linking = new Map<string, Set<string>>();
  /** Of all notes, in order. Null after one came or went. */
  private notePaths: readonly string[] | null = null;
  private isStarted = false;

  constructor(private readonly vault: Vault) {
    vault.onChanges((changes) => this.hear(changes));
  }

  /** Compares with the disk first. Null when there is no such file. */
  meta(path: string): NoteMeta | null {
    const stat = this.vault.stat(path);
    if (!stat || stat.folder) return null;
    if (!hasContent(path)) return metaOf(path, stat, this.vault.hash(path), noFacts);
    // The first note that somebody opens needn't wait until the index has looked round.
    if (!isShown(path) || !this.isStarted) return this.readFile(path)?.meta ?? null;
    const known = this.files.get(path);
    const isKnown = known && sameStat(known.stat, stat);
    if (!isKnown && !this.unread.has(path)) this.vault.look([path]);
    if (this.unread.has(path)) this.read(path);
    // A disk may know a file by more names than the one it lists.
    return (this.files.get(path) ?? this.readFile(path))?.meta ?? null;
  }

  /** From memory, for many files at once. */
  metaOfAll(paths: readonly string[]): (NoteMeta | null)[] {
    return paths.map((path) => (this.unread.has(path) ? null : this.files.get(path)?.meta) ?? this.meta(path));
  }

  /** One note or board that isn't hidden, from memory. */
  file(path: string): IndexedFile | null {
    this.readAll();
    return this.files.get(path) ?? null;
  }

  /** Every note, by path. */
  notes(): readonly IndexedFile[] {
    this.readAll();
    this.notePaths ??= [...this.files.keys()].filter(isNote).sort();
    return this.notePaths.flatMap((path) => this.files.get(path) ?? []);
  }

  /** The file that a link text means, without brackets, "#…" and "|…". `from` is the path of the note that holds it. */
  find(text: string, from = ''): string | null {
    this.start();
    return text === '' ? null : this.targets.find(text, dirName(from));
  }

  /** What a link text names from the folder of its note: a file, or a folder with "/" at its end. Null for nothing. */
  beside(text: string, from: string): string | null {
    this.start();
    if (text === '') return null;
    const path = pathFromFolder(dirName(from), text);
    const folder = path && this.vault.entry(path)?.folder ? `${path}/` : null;
    return this.targets.beside(text, dirName(from)) ?? folder;
  }

  /** The files of exactly this name, in any folder. */
  named(name: string): readonly string[] {
    this.start();
    return this.targets.named(name);
  }

  /** The notes that link to a file, by path. */
  backlinks(path: string): string[] {
    const files = this.mayLinkTo([linkKey(path)]).filter(
      ({ meta }) =>
        isNote(meta.path) && meta.links.some(({ target }) => this.find(stripFragment(target), meta.path) === path),
    );
    return files.map(({ meta }) => meta.path).sort();
  }

  /** Notes and boards with a link, or something else that may be a path, of one of these keys. */
  mayLinkTo(keys: Iterable<string>): IndexedFile[] {
    this.readAll();
    const paths = new Set(Array.from(keys, (key) => [...(this.linking.get(key) ?? [])]).flat());
    return [...paths].flatMap((path) => this.files.get(path) ?? []);
  }

  /** Settles once every file is known. `again` reads those too that look unchanged. */
  async indexAll(again: boolean): Promise<void> {
    await yieldToOthers();
    this.start();
    if (again) for (const path of this.files.keys()) this.unread.add(path);
    let end = Date.now() + sliceMs;
    for (const path of this.unread) {
      this.read(path);
      if (Date.now() < end) continue;
      await yieldToOthers();
      end = Date.now() + sliceMs;
    }
  }

  private start(): void {
    if (this.isStarted) return;
    this.isStarted = true;
    for (const [path, { folder }] of this.vault.all()) if (!folder) this.expect(path);
  }

  private hear(changes: readonly WatchEvent[]): void {
    if (!this.isStarted) return;
    for (const { path, kind } of changes) {
      if (kind === 'delete') this.forget(path);
      else if (kind === 'modify' || this.vault.entry(path)?.folder === false) this.expect(path);
    }
  }

  /** Takes note of a file that is new or changed. */
  private expect(path: string): void {
    if (!isShown(path)) return;
    this.targets.add(path);
    if (hasContent(path)) this.unread.add(path);
  }

  private forget(path: string): void {
    this.targets.remove(path);
    this.longNotes.drop(path);
    this.unread.delete(path);
    this.unlink(path);
    if (this.files.delete(path)) this.notePaths = null;
  }

  private readAll(): void {
    this.start();
    for (const path of this.unread) this.read(path);
  }

  private read(path: string): void {
    // Where this fails, the disk is away: the file waits until it is back.
    const file = this.readFile(path);
    this.unread.delete(path);
    this.unlink(path);
    if (!file) {
      this.forget(path);
      return;
    }
    if (!this.files.has(path)) this.notePaths = null;
    this.files.set(path, file);
    for (const key of linkKeys(file)) {
      const others = this.linking.get(key);
      if (others) others.add(path);
      else this.linking.set(key, new Set([path]));
    }
  }

  /** Null when the file is gone. */
  private readFile(path: string): IndexedFile | null {
    const file = this.vault.snapshot(path);
    if (!file) return null;
    const facts = this.factsOf(path, file.bytes);
    return { meta: metaOf(path, file.stat, file.hash, facts), facts, stat: file.stat };
  }

  /** One file that is no text, or that can't be read at all, must not take the others with it. */
  private factsOf(path: string, bytes: Uint8Array | null): FileFacts {
    try {
      if (!bytes) return noFacts;
      return isNote(path) ? noteFacts(this.longNotes.read(path, bytes)) : boardFacts(this.vault.decode(path, bytes));
    } catch {
      return noFacts;
    }
  }

  private unlink(path: string): void {
    const file = this.files.get(path);
    for (const key of file ? linkKeys(file) : []) {
      const others = this.linking.get(key);
      others?.delete(path);
      if (others?.size === 0) this.linking.delete(key);
    }
  }
}

function yieldToOthers(): Promise<void> {
  return new Promise((resolve) => schedule(0, resolve));
}

function linkKeys({ meta, facts }: IndexedFile): string[] {
  const links = meta.links.map(({ target }) => stripFragment(target));
  return [...links, ...facts.addressed, ...facts.paths].map(linkKey);
}

function metaOf(path: string, { changed, created }: FileStat, hash: string, facts: FileFacts): NoteMeta {
  const { embeds, paths, days, addressed, ...shown } = facts;
  return { path, hash, mtime_ms: Math.floor(changed), ctime_ms: Math.floor(created), ...shown };
}

export function isNote(path: string): boolean {
  return entryKind(baseName(path)) === 'md';
}

function hasContent(path: string): boolean {
  const kind = entryKind(baseName(path));
  return kind === 'md' || kind === 'canvas';
}

/** Whether a path takes part in links, lists and searches. */
export function isShown(path: string): boolean {
  return path.split('/').every((name) => isTracked(name) && !name.startsWith('.'));
}
