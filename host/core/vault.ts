import type { VaultEntry, WatchEvent } from '../../src/bridge/records/vault';
import { errorText } from '../../src/shared/errorText';
import { baseName, dirName } from '../../src/shared/pathParts';
import { hashedBytesLimit, sha256Hex } from './contentHash';
import { decodeUtf8 } from './decodeUtf8';
import { conflict, failure, notFound } from './failures';
import { FileList, sameStat } from './fileList';
import type { FileStat, HostOptions, VaultFiles } from './host';
import { checkedFilePath, checkedPath, isInside } from './vaultPath';

type ChangeListener = (changes: readonly WatchEvent[]) => void;

/** Answers what to do once the bytes are written, if anything. */
type WriteListener = (path: string, bytes: Uint8Array) => (() => void) | null;

const encoder = new TextEncoder();

/**
 * The vault's files as all areas of the host use them. Every path is checked here, and every change, whoever made it,
 * is told to the listeners before the method that made or noticed it returns.
 */
export class Vault {
  private readonly list: FileList;
  private readonly hashes = new Map<string, { readonly stat: FileStat; readonly hash: string }>();
  private readonly listeners: ChangeListener[] = [];
  private readonly writeListeners: WriteListener[] = [];
  private readonly sha256: (bytes: Uint8Array) => string;
  /** How to take back what `together` has done so far. */
  private undoSteps: (() => void)[] | null = null;

  constructor(
    private readonly files: VaultFiles,
    options: HostOptions = {},
  ) {
    this.sha256 = options.sha256 ?? sha256Hex;
    this.list = new FileList(files, (changes) => this.deliver(changes));
    files.onOutsideChange((paths) => {
      this.list.lookThrough(paths).catch((error) => console.warn(errorText(error)));
    });
  }

  /** Told of every change, in the order of their adding: the index first, so that it is current for the others. */
  onChanges(listener: ChangeListener): void {
    this.listeners.push(listener);
  }

  /** Told before each write of the host's own, while the file is still as it was. */
  onWrite(listener: WriteListener): void {
    this.writeListeners.push(listener);
  }

  /** The visible files and folders, from memory. The same list as before while nothing changes. */
  entries(): readonly VaultEntry[] {
    return this.list.entries();
  }

  /** Every file and folder that takes part, from memory, those below `.orvu` included. */
  all(folder = ''): Iterable<readonly [path: string, stat: FileStat]> {
    return this.list.all(folder);
  }

  /** What is known of a path that takes part, from memory. */
  entry(path: string): FileStat | null {
    return this.list.entry(path);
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
      return decodeUtf8(bytes);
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
    checkedFilePath(path);
    const before = this.undoSteps && this.bytes(path);
    const afterwards = this.writeListeners.map((listener) => logFailure(() => listener(path, bytes)));
    const hash = this.remember(path, this.files.write(path, bytes, check), bytes);
    if (before) this.undoSteps?.push(() => this.write(path, before, hash));
    this.list.look([path], true);
    for (const work of afterwards) if (work) logFailure(work);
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
    if (this.isTakenByAnother(to, from)) throw failure(`${to} exists already`);
    this.files.move(from, to);
    this.list.moved(from, to);
    this.undoSteps?.push(() => this.move(to, from));
  }

  /** Moves and writes existing files as one step: when something fails, all is put back as it was. */
  together(work: () => void): void {
    const steps: (() => void)[] = [];
    this.undoSteps = steps;
    try {
      work();
    } catch (error) {
      this.undoSteps = null;
      for (const undo of steps.reverse()) logFailure(undo);
      throw error;
    } finally {
      this.undoSteps = null;
    }
  }

  /** Compares paths with the disk, so that what is known of them is current. */
  look(paths: readonly string[]): void {
    this.list.look(paths);
  }

  /** Compares everything with the disk, giving way to other work in between. `again` trusts no hash that is known. */
  async rescan(again: boolean): Promise<void> {
    if (again) this.hashes.clear();
    await this.list.lookThrough(['']);
  }

  /** Where "A.md" and "a.md" are one file, that file may be renamed to the other spelling, and no other file to either. */
  private isTakenByAnother(path: string, moved: string): boolean {
    if (!this.files.stat(path)) return false;
    const isRespelled = path.normalize().toLowerCase() === moved.normalize().toLowerCase();
    return !isRespelled || this.files.list(dirName(path)).some(({ name }) => name === baseName(path));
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

  private deliver(changes: readonly WatchEvent[]): void {
    for (const { path, kind } of changes) if (kind === 'delete') this.hashes.delete(path);
    for (const listener of this.listeners) logFailure(() => listener(changes));
  }
}

/** The files are as they should be: what a listener makes of them must not let a save look failed. */
function logFailure<T>(work: () => T): T | null {
  try {
    return work();
  } catch (error) {
    console.error(error);
    return null;
  }
}
