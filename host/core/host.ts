/** What the host's core stands on, and what it offers to whoever carries its calls. */

export type Json = null | boolean | number | string | readonly Json[] | { readonly [key: string]: Json };

/** Where the vault's files lie: a real folder in `host/server`, a map in tests. Paths come checked; "" is the root. */
export interface VaultFiles {
  stat(path: string): FileStat | null;
  names(folder: string): string[];
  read(path: string): Uint8Array;
  /** Makes missing folders. The file changes in one step. */
  write(path: string, bytes: Uint8Array): void;
  makeFolder(path: string): void;
  /** Moves a file, or a folder with all it holds. */
  move(from: string, to: string): void;
  /** The one listener is told of paths that changed, own writes perhaps included. */
  onOutsideChange(report: (paths: string[]) => void): void;
}

export interface FileStat {
  readonly folder: boolean;
  readonly size: number;
  /** Milliseconds since the epoch, like `created`. */
  readonly changed: number;
  readonly created: number;
}

export interface Host {
  /** Opens a connection for one page. Pushes never come inside a call, nor in the task that answers a request. */
  connect(person: 'first' | 'second' | null, push: Push): Connection;
}

/** Calls a member of the page's `orvuContent`. */
export type Push = (member: string, value?: unknown) => void;

/** One open page. */
export interface Connection {
  /** Throws an Error whose message is the failure's text. */
  call(method: string, args: readonly Json[]): unknown;
  request(method: string, args: readonly Json[]): Promise<unknown>;
  close(): void;
}

/** The methods of one area, by name. An argument that is missing and one that is null mean the same. */
export type MethodTable = Readonly<Record<string, (...args: never[]) => unknown>>;
