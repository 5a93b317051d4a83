import type { NoteMeta } from '../../src/bridge/records/vault';
import type { MethodTable } from './host';
import type { Vault } from './vault';

/**
 * What the host knows of the files' content without reading them again. It hears of changes by `Vault.onChanges`,
 * which calls it before a writing method returns, so whoever asks in the same turn gets the new state.
 */
export interface VaultIndex {
  /** Fits what is on the disk at this moment. Null when there is no such file. */
  meta(path: string): NoteMeta | null;
  /**
   * Called before a file or folder moves, while links to it can still be told. What it answers is called once the
   * files are at their new place, and lets the links follow.
   */
  beforeMove(from: string, to: string): () => void;
  /** Settles once every file is known. `again` reads those too that look unchanged. */
  settle(again: boolean): Promise<void>;
}

/** An index that looks into no file: hashes and times, but no properties, links or headings. */
export function plainIndex(vault: Vault): VaultIndex {
  return {
    meta(path) {
      const stat = vault.stat(path);
      if (!stat || stat.folder) return null;
      return {
        path,
        title: null,
        hash: vault.hash(path),
        mtime_ms: Math.floor(stat.changed),
        ctime_ms: Math.floor(stat.created),
        fm_ok: true,
        frontmatter: {},
        tags: [],
        headings: [],
        blocks: [],
        links: [],
        tasks: { total: 0, done: 0 },
      };
    },
    beforeMove: () => () => {},
    settle: async () => {},
  };
}

/** The methods that every saving page needs. */
export function metaMethods({ index }: { readonly index: VaultIndex }): MethodTable {
  return {
    meta: (path: string) => index.meta(path),
    metaBatch: (paths: readonly string[]) => paths.map((path) => index.meta(path)),
  };
}
