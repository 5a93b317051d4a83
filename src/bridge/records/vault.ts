/** What page and host tell each other about the vault's files. Types only: both sides import them. */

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

export interface HeadingEntry {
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
