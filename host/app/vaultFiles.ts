import { effect, signal } from '@preact/signals';
import type { VaultEntry, WatchEvent } from '../../src/bridge/records/vault';
import { readableFailure } from './failures';
import { callHost, watchFiles } from './hostRoute';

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

const isOutdated = signal(true);
const isReading = signal(false);

/** Keeps the files current while they are looked at. */
export function followVaultFiles(isInSight: () => boolean): void {
  void watchFiles((events) => {
    if (events.some(changesList)) isOutdated.value = true;
  });
  effect(() => {
    if (isReading.value || !isOutdated.value || !isInSight()) return;
    isOutdated.value = false;
    isReading.value = true;
    void readVaultFiles().finally(() => {
      isReading.value = false;
    });
  });
}

/** Tries again after a failure. */
export function retryVaultFiles(): void {
  isOutdated.value = true;
}

/** Whether a path leads to a folder. Every file has an entry in the index. */
export async function isFolder(path: string): Promise<boolean> {
  const [exists, meta] = await Promise.all([callHost('exists', path), callHost('meta', path)]);
  return exists && meta === null;
}

/** A saved note changes nothing here. */
function changesList({ path, kind }: WatchEvent): boolean {
  return kind !== 'modify' || path === layoutFile;
}

async function readVaultFiles(): Promise<void> {
  try {
    const [tree, icons] = await Promise.all([callHost('tree'), readChosenIcons()]);
    vaultFiles.value = {
      root: tree.map((entry) => fileNode(entry, icons, icons.inside.get(''))),
      vaultIcon: icons.own.get('') ?? null,
    };
    vaultFilesError.value = null;
  } catch (error) {
    vaultFilesError.value = readableFailure(error);
  }
}

/** A vault without choices, or with a broken file of them, has the plain icons. */
async function readChosenIcons(): Promise<ChosenIcons> {
  try {
    const { icons, defaultIcons } = JSON.parse(await callHost('readText', layoutFile));
    return { own: textsByPath(icons), inside: textsByPath(defaultIcons) };
  } catch {
    return { own: new Map(), inside: new Map() };
  }
}

function textsByPath(found: unknown): ReadonlyMap<string, string> {
  return new Map(Object.entries(found ?? {}).filter(([, text]) => typeof text === 'string'));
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
