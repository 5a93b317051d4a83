/** What the host's core stands on, and what it offers to whoever carries its calls. */

import type { AnswerOf, ArgumentsOf, HostCalls, HostPushes, HostRequests } from '../../src/bridge/records/contract';
import type { AppCalls } from './search/searchNotes';

export type Json = null | boolean | number | string | readonly Json[] | { readonly [key: string]: Json };

/** Where the vault's files lie: a real folder in `host/server`, a map in tests. Paths come checked; "" is the root. */
export interface VaultFiles {
  /** Null when nothing is there. */
  stat(path: string): FileStat | null;
  /** What lies directly in a folder, in any order. */
  list(folder: string): readonly NamedStat[];
  read(path: string): Uint8Array;
  /**
   * Makes missing folders. The file changes in one step: whatever happens, it holds the old or the new bytes.
   * `lastCheck` runs right before that step, and what it throws leaves everything as it was. Answers the state with just
   * these bytes, whoever writes after them.
   */
  write(path: string, bytes: Uint8Array, lastCheck?: () => void): FileStat;
  /** With its parents. An existing one is no error. */
  makeFolder(path: string): void;
  /** Moves a file, or a folder with all it holds, to a free place. Makes missing folders. */
  move(from: string, to: string): void;
  /** The one listener is told of paths that changed, own writes perhaps included. */
  onOutsideChange(report: (paths: readonly string[]) => void): void;
}

export interface FileStat {
  readonly folder: boolean;
  readonly size: number;
  /** Milliseconds since the epoch, like `created`, as exact as they are known. */
  readonly changed: number;
  readonly created: number;
  /** Another number: another file has taken this one's place. It may have the same size, and the time that it came with. */
  readonly inode?: number;
}

export interface NamedStat extends FileStat {
  readonly name: string;
}

/** What a place to run in does better than the core, or what only it has. */
export interface HostOptions {
  /** SHA-256 in lower-case hex. */
  readonly sha256?: (bytes: Uint8Array) => string;
  /** A file that the app ships beside the page, such as an icon catalogue. Null when there is none. */
  readonly bundleFile?: (path: string) => Uint8Array | null;
}

export interface Host {
  /**
   * Opens a connection for one page. Pushes never come inside a call, nor in the task that answers a request. A page that
   * `isBack` after a break may have missed anything: it is told of every file.
   */
  connect(person: Person, push: Push, isBack?: boolean, notSetUp?: readonly SetUpArea[]): Connection;
}

/** Who is signed in: one of two made-up people, or nobody. */
export type Person = 'first' | 'second' | null;

/** Areas whose first steps a page can ask to see, with `mail=new` or `voice=new` in the app's address. */
export const setUpAreas = ['mail', 'voice'] as const;
export type SetUpArea = (typeof setUpAreas)[number];

/** Calls a member of the page's `orvuContent`. */
export type Push = (member: string, value?: unknown) => void;

/** Calls a member of the page's `orvuContent` with what the contract says. */
export type TypedPush = <Member extends keyof HostPushes>(
  member: Member,
  ...value: ArgumentsOf<HostPushes[Member]>
) => void;

/** One open page. */
export interface Connection {
  /** "local", or the id of the person who is signed in. */
  readonly userId: string;
  /** Throws an Error whose message is the failure's text. */
  call(method: string, args: readonly Json[]): unknown;
  request(method: string, args: readonly Json[]): Promise<unknown>;
  /** The way to the page is broken. It leaves its live rooms, and joins them anew if it comes back. */
  interrupt(): void;
  close(): void;
}

/** The methods of one area, by name. */
export type MethodTable = Partial<Answers<HostCalls & AppCalls, HostRequests>>;

/**
 * What an area's table `satisfies`: every method of the contract's maps, and no other. Requests may take their time.
 */
export type Answers<Calls, Requests = unknown> = {
  readonly [Name in keyof Calls]: (...args: Received<ArgumentsOf<Calls[Name]>>) => Given<Calls[Name]>;
} & {
  readonly [Name in keyof Requests]: (
    ...args: Received<ArgumentsOf<Requests[Name]>>
  ) => Given<Requests[Name]> | Promise<Given<Requests[Name]>>;
};

/** An argument that is null arrives as undefined, as if it were missing. */
type Received<Args extends readonly unknown[]> = { [Index in keyof Args]: NullAsUndefined<Args[Index]> };

type NullAsUndefined<Value> = Value extends null ? undefined : Value;

/** An answer that nobody reads may be anything. */
type Given<Method> = undefined extends AnswerOf<Method> ? unknown : AnswerOf<Method>;
