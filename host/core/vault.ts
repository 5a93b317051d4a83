import type { VaultEntry, WatchEvent } from '../../src/bridge/records/vault';
import { hashedBytesLimit, sha256Hex } from './contentHash';
import { conflict, failure, failureText, notFound } from './failures';
import { FileTree } from './fileTree';
import type { FileStat, HostOptions, NamedStat, VaultFiles } from './host';
import { later } from './later';
import { checkedFilePath, checkedPath, folderOf, isInside, joined, nameOf, takesPart } from './vaultPath';

type ChangeListener = (changes: readonly WatchEvent[]) => void;

/** How long a look at many files may hold up others. */
const sliceMs = 10;

const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true });

/**
 * The vault's files as all areas of the host use them. Every path is checked here, and every change, whoever made it,
 * is told to the listeners before the method that made or noticed it returns.
 */
export class Vault {
  private readonly tree = new FileTree();
  private readonly hashes = new Map<string, { readonly stat: FileStat; readonly hash: string }>();
  private readonly listeners: ChangeListener[] = [];
  private readonly sha256: (bytes: Uint8Array) => string;

  constructor(
    private readonly files: VaultFiles,
    options: HostOptions = {},
  ) {
    this.sha256 = options.sha256 ?? sha256Hex;
    this.lookBelow('', []);
    files.onOutsideChange((paths) => {
      this.lookThrough(paths).catch((error) => console.warn(failureText(error)));
    });
  }

  /** Told of every change, in the order of their adding: the index first, so that it is current for the others. */
  onChanges(listener: ChangeListener): void {
    this.listeners.push(listener);
  }

  /** The visible files and folders, from memory. The same list as before while nothing changes. */
  entries(): readonly VaultEntry[] {
    return this.tree.entries();
  }

  /** Every file and folder that takes part, from memory, those below `.orvu` included. */
  all(folder = ''): Iterable<readonly [path: string, stat: FileStat]> {
    return this.tree.all(folder);
  }

  /** What is known of a path that takes part, from memory. */
  entry(path: string): FileStat | null {
    return this.tree.stat(path);
  }

  /** From the disk, like everything below. */
  stat(path: string): FileStat | null {
    return this.files.stat(checkedPath(path));
  }

  bytes(path: string): Uint8Array {
    if (!this.stat(checkedFilePath(path))) throw notFound(path);
    return this.files.read(path);
  }

  /** The exact text, with its line ends and byte-order mark. */
  text(path: string): string {
    return this.decode(path, this.bytes(path));
  }

  decode(path: string, bytes: Uint8Array): string {
    try {
      return decoder.decode(bytes);
    } catch {
      throw failure(`${path} is not valid UTF-8 text`);
    }
  }

  /** What a write must name to replace the file. Kept in memory while size and time stay the same. */
  hash(path: string): string {
    const stat = this.stat(checkedFilePath(path));
    if (!stat) throw notFound(path);
    const known = this.hashes.get(path);
    if (known && sameStat(known.stat, stat)) return known.hash;
    return this.remember(path, stat, this.bytesToHash(path, stat));
  }

  /** A file as it is at one moment. Null when there is none; no bytes where it is large or can't be read. */
  snapshot(path: string): { readonly stat: FileStat; readonly hash: string; readonly bytes: Uint8Array | null } | null {
    const stat = this.stat(checkedFilePath(path));
    if (!stat || stat.folder) return null;
    const bytes = this.bytesToHash(path, stat);
    return { stat, hash: this.remember(path, stat, bytes), bytes };
  }

  /**
   * Replaces or makes a file in one step and answers its hash. `expected` is the hash that the file must have at this
   * very moment, "" that there must be none.
   */
  write(path: string, content: string | Uint8Array, expected?: string): string {
    const bytes = typeof content === 'string' ? encoder.encode(content) : content;
    const check = expected === undefined ? undefined : () => this.mustHave(path, expected);
    const hash = this.remember(path, this.files.write(checkedFilePath(path), bytes, check), bytes);
    this.tell((changes) => this.compareWhole(path, changes, true));
    return hash;
  }

  makeFolder(path: string): void {
    this.files.makeFolder(checkedPath(path));
    this.look([path]);
  }

  /** Moves a file, or a folder with all it holds. Links to it are not this method's matter. */
  move(from: string, to: string): void {
    if (!this.stat(checkedFilePath(from))) throw notFound(from);
    if (from === to) return;
    if (isInside(checkedFilePath(to), from)) throw failure(`${from} can't be moved into itself`);
    if (this.isTaken(to)) throw failure(`${to} exists already`);
    this.files.move(from, to);
    this.tell((changes) => {
      if (!this.tree.stat(from)) changes.push({ path: from, kind: 'delete' });
      this.forget(from, changes);
      this.compareWhole(to, changes, true);
    });
  }

  /** Compares paths with the disk, so that what is known of them is current. */
  look(paths: readonly string[]): void {
    this.tell((changes) => {
      for (const path of paths) this.compareWhole(path, changes);
    });
  }

  /** Compares everything with the disk, giving way to other work in between. `again` trusts no hash that is known. */
  async rescan(again: boolean): Promise<void> {
    if (again) this.hashes.clear();
    await this.lookThrough(['']);
  }

  /** By name, not by `stat`: where "A.md" and "a.md" are one file, it may still be renamed to the other. */
  private isTaken(path: string): boolean {
    return this.files.stat(path) !== null && this.namesBeside(path).has(nameOf(path));
  }

  private namesBeside(path: string): ReadonlySet<string> {
    return new Set(this.files.list(folderOf(path)).map(({ name }) => name));
  }

  /** Null for what is large or can't be read: size and time tell such files apart. */
  private bytesToHash(path: string, stat: FileStat): Uint8Array | null {
    try {
      return stat.size > hashedBytesLimit ? null : this.files.read(path);
    } catch {
      return null;
    }
  }

  private mustHave(path: string, expected: string): void {
    const stat = this.files.stat(path);
    if (expected === '' && stat) throw conflict(`${path} exists already`);
    if (expected === '') return;
    // The bytes, not the hash in memory: somebody may have written within the same tick of the file system's clock.
    const present = stat && this.hashOf(stat, stat.size > hashedBytesLimit ? null : this.files.read(path));
    if (present !== expected) throw conflict(`${path} changed on disk`);
  }

  private hashOf(stat: FileStat, bytes: Uint8Array | null): string {
    return bytes && bytes.length <= hashedBytesLimit ? this.sha256(bytes) : `${stat.size}-${stat.changed}`;
  }

  private remember(path: string, stat: FileStat, bytes: Uint8Array | null): string {
    const hash = this.hashOf(stat, bytes);
    this.hashes.set(path, { stat, hash });
    return hash;
  }

  /** Brings the list up to date for one path, and all that a new folder holds. */
  private compareWhole(path: string, changes: WatchEvent[], certain = false): void {
    const folder = this.compare(path, changes, certain);
    if (folder !== null) this.lookBelow(folder, changes);
  }

  private lookBelow(folder: string, changes: WatchEvent[]): void {
    const folders = [folder];
    for (const found of folders) folders.push(...this.lookInto(found, changes));
  }

  /**
   * Brings the list up to date for one path. `certain`: it changed, even if it looks the same. Answers the folder that
   * came new with it, if any: nothing is known yet of what that holds.
   */
  private compare(path: string, changes: WatchEvent[], certain = false): string | null {
    if (path === '') return null;
    const stat = this.files.stat(path);
    if (!path.split('/').every(takesPart)) {
      if (certain) changes.push({ path, kind: stat ? 'modify' : 'delete' });
      return null;
    }
    if (!stat) {
      this.forget(path, changes);
      return null;
    }
    if (!this.tree.stat(path)) {
      const folder = folderOf(path);
      if (folder !== '' && !this.tree.stat(folder)?.folder) return this.compare(folder, changes);
      if (!this.hasThisName(path, stat, changes)) return null;
    }
    return this.put(path, stat, changes, certain) && stat.folder ? path : null;
  }

  /** Where letter case doesn't count, "A.md" is found though the file is called "a.md". Only its real name is listed. */
  private hasThisName(path: string, stat: FileStat, changes: WatchEvent[]): boolean {
    const twins = this.tree.twins(path, stat);
    if (twins.length === 0) return true;
    const names = this.namesBeside(path);
    for (const twin of twins) if (!names.has(nameOf(twin))) this.forget(twin, changes);
    return names.has(nameOf(path));
  }

  /** Answers whether it is new. */
  private put(path: string, stat: FileStat, changes: WatchEvent[], certain = false): boolean {
    const known = this.tree.stat(path);
    const isNew = known?.folder !== stat.folder;
    if (!isNew && !certain && sameStat(known, stat)) return false;
    if (isNew) this.forget(path, changes);
    this.tree.set(path, stat);
    if (isNew || !stat.folder) changes.push({ path, kind: isNew ? 'create' : 'modify' });
    return isNew;
  }

  private forget(path: string, changes: WatchEvent[]): void {
    for (const gone of this.tree.remove(path)) {
      this.hashes.delete(gone);
      changes.push({ path: gone, kind: 'delete' });
    }
  }

  /** Compares what lies directly in a folder. Answers the folders among it. */
  private lookInto(folder: string, changes: WatchEvent[]): string[] {
    const listed = folder === '' ? this.files.list('') : this.listed(folder);
    if (!listed) return [];
    const found = listed.filter(({ name }) => takesPart(name));
    const known = this.tree.childPaths(folder);
    if (known.length === 0) {
      for (const path of this.tree.fill(folder, found)) changes.push({ path, kind: 'create' });
    } else {
      const present = new Map(found.map((item) => [joined(folder, item.name), item]));
      for (const path of known) if (!present.has(path)) this.forget(path, changes);
      for (const [path, item] of present) this.put(path, item, changes);
    }
    return this.tree.childFolders(folder);
  }

  /** Null for a folder that can't be read. It must not make the whole vault unreadable. */
  private listed(folder: string): readonly NamedStat[] | null {
    try {
      return this.files.list(folder);
    } catch (error) {
      console.warn(failureText(error));
      return null;
    }
  }

  /** Compares paths with the disk, and folders with all they hold, giving way to other work in between. */
  private async lookThrough(paths: readonly string[]): Promise<void> {
    const open = paths.toReversed();
    let pause = Date.now() + sliceMs;
    for (let path = open.pop(); path !== undefined; path = open.pop()) {
      this.tell((changes) => {
        // A folder that is known and named again may have been exchanged for another one.
        const named = path === '' || this.tree.stat(path)?.folder ? path : null;
        const folder = this.compare(path, changes) ?? named;
        if (folder !== null) open.push(...this.lookInto(folder, changes));
      });
      if (Date.now() < pause) continue;
      await new Promise<void>((resolve) => later(0, resolve));
      pause = Date.now() + sliceMs;
    }
  }

  private tell(gather: (changes: WatchEvent[]) => void): void {
    const changes: WatchEvent[] = [];
    try {
      gather(changes);
    } finally {
      // Where the disk went away in the middle, what was found until then is known all the same.
      if (changes.length > 0) this.deliver(changes);
    }
  }

  private deliver(changes: readonly WatchEvent[]): void {
    for (const listener of this.listeners) {
      try {
        listener(changes);
      } catch (error) {
        // The files are as they should be: what a listener makes of them must not let a save look failed.
        console.error(error);
      }
    }
  }
}

function sameStat(a: FileStat, b: FileStat): boolean {
  return a.folder === b.folder && a.size === b.size && a.changed === b.changed;
}
