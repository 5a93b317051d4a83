import type { ExplorerNode } from '../../src/bridge/records/explorer';
import { fileTitle } from './places';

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

/** A file or folder with its name as it is compared. */
export interface NamedFile {
  readonly node: ExplorerNode;
  readonly text: string;
}

export function namedFiles(nodes: readonly ExplorerNode[]): readonly NamedFile[] {
  const files: NamedFile[] = [];
  const add = (level: readonly ExplorerNode[]) => {
    for (const node of level) {
      files.push({ node, text: plainText(node.d ? node.n : fileTitle(node.n)) });
      if (node.c) add(node.c);
    }
  };
  add(nodes);
  return files;
}

/** Files whose name holds every word of the query: first those that begin with it, then those with a word that does. */
export function searchFiles(files: readonly NamedFile[], query: string): readonly ExplorerNode[] {
  const wanted = plainText(query.trim());
  const words = wanted.split(/\s+/);
  const ranks: [ExplorerNode[], ExplorerNode[], ExplorerNode[]] = [[], [], []];
  for (const { node, text } of files) {
    if (!words.every((word) => text.includes(word))) continue;
    ranks[text.startsWith(wanted) ? 0 : text.includes(` ${wanted}`) ? 1 : 2].push(node);
  }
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

/** Without regard to case and accents. */
function plainText(text: string): string {
  return text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
}
