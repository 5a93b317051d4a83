import { computed, effect, type Signal, signal } from '@preact/signals';
import type { ExplorerNode } from '../../src/bridge/records/explorer';
import { movedPath } from '../../src/shared/pathParts';
import { currentRoute } from './currentRoute';
import { type FileRow, namedFiles, nodesAt, searchFiles, treeRows } from './fileRows';
import { isAreaScreen } from './routes';
import { searchText } from './searchText';
import { snapshot } from './snapshot';

export interface FileSection {
  readonly title: string | null;
  readonly rows: readonly FileRow[];
}

const recentLimit = 5;

/** Paths of the folders that are shown open. */
const openFolders = signal<readonly string[]>([]);
/** Paths of what was opened, newest first. */
const openedPaths = signal<readonly string[]>([]);

const root = computed(() => snapshot.value?.root ?? []);

/** Every file and folder of the list, to be searched. */
export const listedFiles = computed(() => namedFiles(root.value));

/** What the list shows. */
export const fileSections = computed<readonly FileSection[]>(() => {
  const query = searchText.value.trim();
  if (query !== '') return [{ title: null, rows: plainRows(searchFiles(listedFiles.value, query)) }];
  return [firstSection(), { title: 'Files', rows: treeRows(root.value, new Set(openFolders.value)) }];
});

export function toggleFolder(path: string): void {
  const open = openFolders.peek();
  openFolders.value = open.includes(path) ? open.filter((other) => other !== path) : [...open, path];
}

/** Keeps what was moved among the recent files, and a moved folder open. */
export function followInList(from: string, to: string): void {
  for (const paths of [openFolders, openedPaths]) paths.value = paths.peek().map((path) => movedPath(path, from, to));
}

/** Remembers over reloads how the list was left. */
export function startFileList(): void {
  keepOverReloads('orvu-open-folders', openFolders);
  keepOverReloads('orvu-opened-files', openedPaths);
  effect(rememberOpened);
}

/** Until anything was opened, notes beside the folders come first: people put there what they begin with. */
function firstSection(): FileSection {
  const opened = nodesAt(root.value, openedPaths.value);
  if (opened.length > 0) return { title: 'Recent', rows: plainRows(opened.slice(0, recentLimit)) };
  const beside = root.value.filter(({ d }) => !d);
  return { title: null, rows: beside.length > recentLimit ? [] : plainRows(beside) };
}

function plainRows(nodes: readonly ExplorerNode[]): readonly FileRow[] {
  return nodes.map((node) => ({ node, depth: 0, isOpen: false, folder: node.p.slice(0, -node.n.length - 1) }));
}

function rememberOpened(): void {
  const route = currentRoute.value;
  // The list "meetings" is not the folder of that name.
  if (!route || isAreaScreen(route)) return;
  const { path } = route;
  const others = openedPaths.peek().filter((other) => other !== path);
  openedPaths.value = [path, ...others].slice(0, 4 * recentLimit);
}

function keepOverReloads(name: string, paths: Signal<readonly string[]>): void {
  paths.value = JSON.parse(localStorage.getItem(name) ?? '[]');
  effect(() => localStorage.setItem(name, JSON.stringify(paths.value)));
}
