import type { VaultEntry, WatchEvent } from '../../src/bridge/records/vault';
import { errorText } from '../../src/shared/errorText';
import { baseName, dirName, joinPath } from '../../src/shared/pathParts';
import { FileTree } from './fileTree';
import type { FileStat, NamedStat, VaultFiles } from './host';
import { schedule } from './schedule';
import { isTracked } from './vaultPath';

/** How long a look at many files may hold up others. A page that starts meanwhile waits as long in each of its calls. */
const sliceMs = 4;

/** What a vault holds, in memory, and kept in line with the disk. Whatever turns out to be different is delivered. */
export class FileList {
  private readonly tree = new FileTree();

  constructor(
    private readonly files: VaultFiles,
    private readonly deliver: (changes: readonly WatchEvent[]) => void,
  ) {
    this.lookBelow('', []);
  }

  /** The visible files and folders. The same list as before while nothing changes. */
  entries(): readonly VaultEntry[] {
    return this.tree.entries();
  }

  /** Every file and folder that takes part, those below `.orvu` included. */
  all(folder: string): Iterable<readonly [path: string, stat: FileStat]> {
    return this.tree.all(folder);
  }

  entry(path: string): FileStat | null {
    return this.tree.stat(path);
  }

  /** Compares paths with the disk. `certain`: they changed, even if they look the same. */
  look(paths: readonly string[], certain = false): void {
    this.tell((changes) => {
      for (const path of paths) this.compareWhole(path, changes, certain);
    });
  }

  moved(from: string, to: string): void {
    this.tell((changes) => {
      if (!this.tree.stat(from)) changes.push({ path: from, kind: 'delete' });
      this.forget(from, changes);
      this.compareWhole(to, changes, true);
    });
  }

  /** Compares paths with the disk, and folders with all they hold, giving way to other work in between. */
  async lookThrough(paths: readonly string[]): Promise<void> {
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
      await new Promise<void>((resolve) => schedule(0, resolve));
      pause = Date.now() + sliceMs;
    }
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
    if (!path.split('/').every(isTracked)) {
      if (certain) changes.push({ path, kind: stat ? 'modify' : 'delete' });
      return null;
    }
    if (!stat) {
      this.forget(path, changes);
      return null;
    }
    if (!this.tree.stat(path)) {
      const folder = dirName(path);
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
    for (const twin of twins) if (!names.has(baseName(twin))) this.forget(twin, changes);
    return names.has(baseName(path));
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
    for (const gone of this.tree.remove(path)) changes.push({ path: gone, kind: 'delete' });
  }

  /** Compares what lies directly in a folder. Answers the folders among it. */
  private lookInto(folder: string, changes: WatchEvent[]): string[] {
    const listed = folder === '' ? this.files.list('') : this.listed(folder);
    if (!listed) return [];
    const found = listed.filter(({ name }) => isTracked(name));
    const known = this.tree.childPaths(folder);
    if (known.length === 0) {
      for (const path of this.tree.fill(folder, found)) changes.push({ path, kind: 'create' });
    } else {
      const present = new Map(found.map((item) => [joinPath(folder, item.name), item]));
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
      console.warn(errorText(error));
      return null;
    }
  }

  private namesBeside(path: string): ReadonlySet<string> {
    return new Set(this.files.list(dirName(path)).map(({ name }) => name));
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
}

/** Whether a file looks unchanged. */
export function sameStat(a: FileStat, b: FileStat): boolean {
  return a.folder === b.folder && a.size === b.size && a.changed === b.changed && a.inode === b.inode;
}
