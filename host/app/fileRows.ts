import type { ExplorerNode } from '../../src/bridge/records/explorer';
import { searchKey } from '../../src/shared/text/searchKey';
import { fileTitle } from './routes';

export interface FileRow {
  readonly node: ExplorerNode;
  /** How many folders it is shown in. */
  readonly depth: number;
  readonly isOpen: boolean;
  /** Where it lies, when the list doesn't show that itself. */
  readonly folder?: string;
}

/** The rows of the list: what lies in open folders follows them. */
export function treeRows(nodes: readonly ExplorerNode[], openFolders: ReadonlySet<string>): readonly FileRow[] {
  const rows: FileRow[] = [];
  const add = (level: readonly ExplorerNode[], depth: number) => {
    for (const node of level) {
      const isOpen = node.d && openFolders.has(node.p);
      rows.push({ node, depth, isOpen });
      if (isOpen && node.c) add(node.c, depth + 1);
    }
  };
  add(nodes, 0);
  return rows;
}

/** A file or folder with its name, and its whole path, as they are compared. */
export interface NamedFile {
  readonly node: ExplorerNode;
  readonly name: string;
  readonly path: string;
}

export function namedFiles(nodes: readonly ExplorerNode[]): readonly NamedFile[] {
  const files: NamedFile[] = [];
  const add = (level: readonly ExplorerNode[]) => {
    for (const node of level) {
      const name = searchKey(node.d ? node.n : fileTitle(node.n));
      files.push({ node, name, path: searchKey(node.p.slice(0, -node.n.length)) + name });
      if (node.c) add(node.c);
    }
  };
  add(nodes);
  return files;
}

/**
 * Files whose path holds every word of the query: first those whose name begins with it, then names with a word that
 * does, then all other names, and what only its folders answer for. Pictures and the like come behind the notes.
 */
export function searchFiles(files: readonly NamedFile[], query: string): readonly ExplorerNode[] {
  const wanted = searchKey(query.trim());
  const words = wanted.split(/[\s/]+/);
  const rankOf = ({ node, name, path }: NamedFile) => {
    if (!words.every((word) => path.includes(word))) return null;
    const fit = [
      name.startsWith(wanted),
      name.includes(` ${wanted}`),
      words.every((word) => name.includes(word)),
      true,
    ].indexOf(true);
    return 2 * fit + (node.k === 'asset' ? 1 : 0);
  };
  const ranks: ExplorerNode[][] = Array.from({ length: 8 }, () => []);
  for (const file of files) ranks[rankOf(file) ?? -1]?.push(file.node);
  return ranks.flat();
}

/** The nodes at these paths, as far as they exist. */
export function nodesAt(root: readonly ExplorerNode[], paths: readonly string[]): readonly ExplorerNode[] {
  return paths.flatMap((path) => nodeAt(root, path) ?? []);
}

/** Undefined for what isn't listed. */
export function nodeAt(level: readonly ExplorerNode[], path: string): ExplorerNode | undefined {
  const next = level.find(({ p, d }) => p === path || (d && path.startsWith(`${p}/`)));
  return next === undefined || next.p === path ? next : nodeAt(next.c ?? [], path);
}
