import type { VaultEntry } from '../../src/bridge/records/vault';
import { baseName, dirName, joinPath } from '../../src/shared/pathParts';
import { entryKind } from './entryKind';
import type { FileStat, NamedStat } from './host';

interface Node {
  readonly path: string;
  readonly name: string;
  stat: FileStat;
  /** Sorted as the app shows them. Empty for files. */
  readonly children: Node[];
  /** Made when asked for, dropped when anything in it changes. */
  entry: VaultEntry | null;
}

const byName = new Intl.Collator('en', { numeric: true, sensitivity: 'base' });

/** What the vault holds, kept in memory: 50,000 files are listed at once, and one change renews only the folders above it. */
export class FileTree {
  private readonly nodes = new Map<string, Node>();
  private readonly root = newNode('', { folder: true, size: 0, changed: 0, created: 0 });

  stat(path: string): FileStat | null {
    return this.nodes.get(path)?.stat ?? null;
  }

  /** The paths that lie directly in a folder. */
  childPaths(folder: string): string[] {
    return this.folder(folder)?.children.map(({ path }) => path) ?? [];
  }

  childFolders(folder: string): string[] {
    const children = this.folder(folder)?.children ?? [];
    const files = children.findIndex(({ stat }) => !stat.folder);
    return (files < 0 ? children : children.slice(0, files)).map(({ path }) => path);
  }

  /** Every file and folder with its path, a folder before what it holds. */
  *all(path = ''): Generator<readonly [path: string, stat: FileStat]> {
    const from = path === '' ? this.root : this.nodes.get(path);
    if (!from) return;
    if (from !== this.root) yield [from.path, from.stat];
    for (const child of from.children) yield* this.all(child.path);
  }

  /** What lies beside a path under a name that some disks take for the same: it differs in case, accents or zeros only. */
  twins(path: string, stat: FileStat): string[] {
    const siblings = this.folder(dirName(path))?.children ?? [];
    const node = newNode(path, stat);
    const isTwin = (at: number) => byName.compare(siblings[at]?.name ?? '', node.name) === 0;
    let from = placeOf(siblings, node);
    let to = from;
    while (isTwin(from - 1)) from--;
    while (isTwin(to)) to++;
    return siblings.slice(from, to).map((twin) => twin.path);
  }

  /** Puts a file or folder in, or renews what is known of it. Its folder must be there. */
  set(path: string, stat: FileStat): void {
    const known = this.nodes.get(path);
    if (known && known.stat.folder === stat.folder) {
      known.stat = stat;
      this.renew(path);
      return;
    }
    if (known) this.remove(path);
    const folder = this.folder(dirName(path));
    if (!folder) throw new Error(`${path} has no folder in the list`);
    const node = newNode(path, stat);
    folder.children.splice(placeOf(folder.children, node), 0, node);
    this.nodes.set(path, node);
    this.renew(path);
  }

  /** Fills an empty folder, much faster than one by one. Answers the paths. */
  fill(path: string, found: readonly NamedStat[]): string[] {
    const folder = this.folder(path);
    if (!folder) return [];
    for (const item of found) {
      const node = newNode(joinPath(path, item.name), item);
      folder.children.push(node);
      this.nodes.set(node.path, node);
    }
    folder.children.sort(compare);
    this.renew(path);
    return this.childPaths(path);
  }

  /** Takes a file out, or a folder with all it holds. Answers what went. */
  remove(path: string): string[] {
    const gone = Array.from(this.all(path), ([inside]) => inside);
    const node = this.nodes.get(path);
    const siblings = this.folder(dirName(path))?.children;
    if (!node || !siblings) return [];
    siblings.splice(placeOf(siblings, node), 1);
    this.renew(path);
    for (const inside of gone) this.nodes.delete(inside);
    return gone;
  }

  /** The list as the page gets it, without hidden names. The same list as before while nothing changes. */
  entries(): readonly VaultEntry[] {
    return entryOf(this.root).children;
  }

  private folder(path: string): Node | undefined {
    return path === '' ? this.root : this.nodes.get(path);
  }

  private renew(path: string): void {
    for (let at = path; at !== ''; at = dirName(at)) {
      const node = this.nodes.get(at);
      if (node) node.entry = null;
    }
    this.root.entry = null;
  }
}

function newNode(path: string, stat: FileStat): Node {
  return { path, name: baseName(path), stat, children: [], entry: null };
}

/** Folders first, then by name without regard to case, numbers by value. No two names are equal. */
function compare(a: Node, b: Node): number {
  if (a.stat.folder !== b.stat.folder) return a.stat.folder ? -1 : 1;
  return byName.compare(a.name, b.name) || (a.name < b.name ? -1 : a.name > b.name ? 1 : 0);
}

/** Where a node stands in a sorted list, or would stand. */
function placeOf(nodes: readonly Node[], node: Node): number {
  let low = 0;
  let high = nodes.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    const other = nodes[middle];
    if (other && compare(other, node) < 0) low = middle + 1;
    else high = middle;
  }
  return low;
}

function entryOf(node: Node): VaultEntry {
  node.entry ??= {
    path: node.path,
    name: node.name,
    is_dir: node.stat.folder,
    kind: node.stat.folder ? 'folder' : entryKind(node.name),
    mtime_ms: Math.floor(node.stat.changed),
    children: node.children.filter((child) => !child.name.startsWith('.')).map(entryOf),
  };
  return node.entry;
}
