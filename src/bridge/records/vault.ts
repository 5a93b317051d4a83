/** What page and host tell each other about the vault's files. Types only: both sides import them. */

import type { Base64 } from './bytes';

/** A file or folder of the vault tree. */
export interface VaultEntry {
  /** Relative to the vault, with "/" between segments. */
  readonly path: string;
  readonly name: string;
  readonly is_dir: boolean;
  readonly kind: 'folder' | 'md' | 'html' | 'base' | 'table' | 'sheet' | 'workbook' | 'canvas' | 'asset';
  /** Milliseconds since the epoch. */
  readonly mtime_ms: number;
  /** Empty for files. */
  readonly children: readonly VaultEntry[];
}

/** One changed path. Only "delete" is told apart: every other kind means "look again". */
export interface WatchEvent {
  readonly path: string;
  readonly kind: 'create' | 'modify' | 'delete';
}

/** A typed property value. */
export type FrontmatterValue =
  | { readonly t: 'text' | 'date' | 'datetime'; readonly v: string }
  | { readonly t: 'number'; readonly v: number }
  | { readonly t: 'bool'; readonly v: boolean }
  | { readonly t: 'list'; readonly v: readonly FrontmatterValue[] }
  /** Pairs in file order. */
  | { readonly t: 'object'; readonly v: readonly (readonly [key: string, value: FrontmatterValue])[] }
  | { readonly t: 'null' };

/** What the host's index knows of a file. Every file has an entry, notes or not. */
export interface NoteMeta {
  readonly path: string;
  /** The property `title` when it is a non-empty text, never a heading or the file name. */
  readonly title: string | null;
  /** Of the content; writes are checked against it. */
  readonly hash: string;
  readonly mtime_ms: number;
  readonly ctime_ms: number;
  /** False when there is a leading block that is no valid mapping; `frontmatter` is empty then. */
  readonly fm_ok: boolean;
  /** In file order. */
  readonly frontmatter: Readonly<Record<string, FrontmatterValue>>;
  /** Without "#", each once. */
  readonly tags: readonly string[];
  readonly headings: readonly HeadingEntry[];
  readonly blocks: readonly { readonly id: string }[];
  readonly links: readonly { readonly target: string }[];
  readonly tasks: { readonly total: number; readonly done: number };
}

interface HeadingEntry {
  readonly level: number;
  readonly text: string;
  readonly slug: string;
  /** UTF-8 bytes from the start of the file. */
  readonly b_start: number;
}

/** The small picture that stands for an image. The name changes with the image. */
export interface ThumbInfo {
  readonly name: string;
  readonly hit: boolean;
}

/** Where the vault keeps things that the host creates or reads by itself. Folders: "" is the root. */
export interface VaultConfig {
  readonly eventsFolder: string;
  readonly dailyFolder: string;
  readonly dailyFormat: string;
  readonly dailyTemplate: string;
}

/** A folder that styles and scripts the vault's own pages. Paths are vault paths. */
export interface DesignSystem {
  readonly name: string;
  readonly dir: string;
  readonly css: string | null;
  readonly js: string | null;
  readonly guidelines: string | null;
  readonly assets: string | null;
}

/** How an edited text and a changed file go together. */
export type ReconcileResult =
  | { readonly kind: 'unchanged' }
  | { readonly kind: 'swap'; readonly theirs: string }
  | { readonly kind: 'merged'; readonly merged: string }
  | { readonly kind: 'conflict' };

/** How a page is set: attributes for its article. */
export interface PageLook {
  readonly attrs: readonly (readonly [name: string, value: string])[];
}

/** What `propSet` can write. */
export type PropertyValue = string | number | boolean | readonly string[] | null;

/** A value that does not fit its property. The message begins with the property's name. */
export interface PropertyProblem {
  readonly message: string;
  readonly line?: number;
}

/** Files and folders. Paths are relative to the vault; "" is its root. */
export interface FileCalls {
  /** True for a file. The page counts on no answer for a folder. */
  exists(path: string): boolean;
  /** The exact text. Fails for a missing file and for one that is not UTF-8. */
  readText(path: string): string;
  read(path: string): Base64;
  /**
   * Writes only over the expected version: the hash that the file should have now, "" for a file that should not be
   * there yet, null to write in any case. Otherwise fails with "ORVU_CONFLICT…". Missing folders are made.
   */
  write(
    path: string,
    content: string | { readonly base64: Base64 },
    expectedHash?: string | null,
  ): { readonly hash: string };
  createDir(path: string): void;
  /** A file, or a folder with all it holds; links follow. The page sees to it that nothing else is at the new path. */
  movePath(from: string, to: string): void;
  /** Answers where the file or folder lies now. */
  trash(path: string): string;
  tree(): readonly VaultEntry[];
  stats(): { readonly notes: number };
  attachmentsDir(): string;
  templatesDir(): string;
  vaultConfig(): VaultConfig;
  /** Keeps a text in a new file beside `path` and answers its path. "editor": the user's text, "external": the disk's. */
  conflictSidecar(path: string, text: string, hash: string, origin: 'editor' | 'external'): string;
  /** How an edited text and a changed file go together; `base` is what both come from. */
  reconcile(
    path: string,
    base: string,
    mine: string,
    theirs: string,
    diskIsNewer: boolean,
    origin: 'external',
  ): ReconcileResult;
  thumbLookup(path: string): ThumbInfo;
  thumbPut(name: string, bytes: Base64): void;
  reindexPath(path: string): void;
  /** 64 lower-case hex digits. */
  'host.sha256'(bytes: Base64): string;
}

export interface FileRequests {
  /** Settles when the index agrees with the disk. `full` reads every file again. */
  'host.rescan'(full?: boolean): void;
}

export interface FilePushes {
  /** After every change, whoever made it, once the index is up to date. */
  applyWatchEvents(events: readonly WatchEvent[]): void;
}
