import { signal } from '@preact/signals';
import type { NoteMeta, VaultEntry, WatchEvent } from '../../src/bridge/records/vault';
import { failureText } from '../core/failures';
import { callHost, watchFiles } from './hostRoad';

/** A file or folder of the list, in the short form in which the page tells of its own. */
export interface FileNode {
  /** Path. */
  readonly p: string;
  /** Name. */
  readonly n: string;
  /** Whether it is a folder. */
  readonly d: boolean;
  /** Icon, and that of an open folder. */
  readonly i: string;
  readonly io?: string;
  /** What a folder holds. */
  readonly c?: readonly FileNode[];
}

export interface VaultFiles {
  readonly root: readonly FileNode[];
  readonly vaultIcon: string | null;
}

/** Null until they are known. */
export const vaultFiles = signal<VaultFiles | null>(null);

/** Why the files can't be read; null while they can. */
export const vaultFilesError = signal<string | null>(null);

const layoutFile = '.orvu/explorer.json';

const fileIcons: Readonly<Record<VaultEntry['kind'], string>> = {
  folder: 'folder',
  md: 'file-text',
  html: 'file-code',
  base: 'table',
  table: 'table',
  sheet: 'sheet',
  workbook: 'sheet',
  canvas: 'workflow',
  asset: 'file',
};

/** Icons that people chose, by path. */
interface ChosenIcons {
  readonly own: ReadonlyMap<string, string>;
  /** For the files in a folder. */
  readonly inside: ReadonlyMap<string, string>;
}

let reading: Promise<void> | null = null;
let isOutdated = false;

/** Reads the files again; when that is under way already, once more afterwards. */
export function readVaultFiles(): Promise<void> {
  isOutdated = true;
  reading ??= readUntilCurrent().finally(() => {
    reading = null;
  });
  return reading;
}

/** Keeps the files current until the returned function is called. */
export function followVaultFiles(): () => void {
  void readVaultFiles();
  return watchFiles((events) => {
    if (events.some(changesList)) void readVaultFiles();
  });
}

/** Whether a path leads to a folder. Every file has an entry in the index. */
export async function isFolder(path: string): Promise<boolean> {
  const [exists, meta] = await Promise.all([
    callHost<boolean>('exists', path),
    callHost<NoteMeta | null>('meta', path),
  ]);
  return exists && meta === null;
}

/** A saved note changes nothing here. */
function changesList({ path, kind }: WatchEvent): boolean {
  return kind !== 'modify' || path === layoutFile;
}

async function readUntilCurrent(): Promise<void> {
  while (isOutdated) {
    isOutdated = false;
    try {
      const [tree, icons] = await Promise.all([callHost<readonly VaultEntry[]>('tree'), readChosenIcons()]);
      vaultFiles.value = {
        root: tree.map((entry) => fileNode(entry, icons, icons.inside.get(''))),
        vaultIcon: icons.own.get('') ?? null,
      };
      vaultFilesError.value = null;
    } catch (error) {
      vaultFilesError.value = failureText(error);
    }
  }
}

/** A vault without choices, or with a broken file of them, has the plain icons. */
async function readChosenIcons(): Promise<ChosenIcons> {
  try {
    const { icons, defaultIcons } = JSON.parse(await callHost('readText', layoutFile));
    return { own: new Map(Object.entries(icons ?? {})), inside: new Map(Object.entries(defaultIcons ?? {})) };
  } catch {
    return { own: new Map(), inside: new Map() };
  }
}

function fileNode(entry: VaultEntry, icons: ChosenIcons, inherited: string | undefined): FileNode {
  const { path: p, name: n, is_dir: d, kind, children } = entry;
  const own = icons.own.get(p);
  if (!d) return { p, n, d, i: own ?? inherited ?? fileIcons[kind] };
  const inside = icons.inside.get(p) ?? inherited;
  return {
    p,
    n,
    d,
    i: own ?? 'folder',
    io: own ?? 'folder-open',
    c: children.map((child) => fileNode(child, icons, inside)),
  };
}
