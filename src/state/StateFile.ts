import { type JsonObjectFile, openJsonObjectFile } from '../bridge/userFiles';
import { currentVault } from '../bridge/vaultSettings';
import { replaceJsonFile } from './replaceJsonFile';

interface StateFileOptions<T> {
  readonly path: () => string;
  /** Gives the defaults for anything that is no record. */
  readonly normalise: (stored: unknown) => T;
  readonly saveDelayMs: number;
  /** The file that a new one takes its content from, if it can be read. A file with this option is written as soon as it is used. */
  readonly takeOverFrom?: string;
  readonly onWritten?: () => void;
}

/**
 * A record in a JSON file of its own: read at first use, changed in memory, written whole a moment after the last
 * change. No failure reaches the caller. What can't be read or understood gives the defaults, and isn't written over
 * before it was taken in after all or its text was kept in a copy.
 */
export class StateFile<T extends object> {
  readonly #options: StateFileOptions<T>;
  #record: T | null = null;
  /** Fields that changed since the last write. */
  #unsaved: Partial<T> = {};
  /** What the file holds that is not in the record. */
  #foreign: JsonObjectFile | null = null;
  /** Where the record of a file that doesn't exist yet is still to come from. */
  #origin: string | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(options: StateFileOptions<T>) {
    this.#options = options;
    this.#origin = options.takeOverFrom;
  }

  get record(): T {
    return this.#record ?? this.#firstRead();
  }

  /** Replaces top-level fields. */
  patch(changes: Partial<T>): void {
    this.#record = { ...this.record, ...changes };
    this.#unsaved = { ...this.#unsaved, ...changes };
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.write(), this.#options.saveDelayMs);
  }

  /** Writes now if anything is unsaved. */
  flush(): void {
    if (Object.keys(this.#unsaved).length > 0) this.write();
  }

  /** Writes the record as it stands. When that fails, the next write tries again. */
  write(): void {
    clearTimeout(this.#timer);
    if (!this.#record || !currentVault()) return;
    try {
      if (this.#foreign) this.#takeIn();
      const text = JSON.stringify(this.#record, null, 2);
      replaceJsonFile(this.#options.path(), this.#foreign ?? { kind: 'missing' }, text);
    } catch {
      return;
    }
    this.#foreign = null;
    this.#unsaved = {};
    this.#options.onWritten?.();
  }

  /** Takes in a change from outside, under what is unsaved here. Answers whether the record changed by it. */
  reload(): boolean {
    const before = JSON.stringify(this.#record);
    this.#takeIn();
    this.flush();
    return JSON.stringify(this.#record) !== before;
  }

  #firstRead(): T {
    const record = this.#takeIn();
    this.flush();
    return record;
  }

  #takeIn(): T {
    const { path, normalise } = this.#options;
    const own = openStateFile(path());
    const origin = own.kind === 'missing' ? this.#origin : undefined;
    const found = origin === undefined ? own : openStateFile(origin);
    // Only a file that could not be read may yet turn out to be missing.
    if (own.kind !== 'unreadable') this.#origin = undefined;
    // A file that went missing, or is half-written, says nothing about the record.
    const record =
      found.kind === 'object'
        ? { ...normalise(found.object), ...this.#unsaved }
        : (this.#record ?? normalise(undefined));
    this.#foreign = own.kind === 'broken' || own.kind === 'unreadable' ? own : null;
    if (origin !== undefined) this.#unsaved = record;
    this.#record = record;
    return record;
  }
}

/** What a state file holds. A record of another version counts as a text that isn't understood. */
export function openStateFile(path: string): JsonObjectFile {
  if (!currentVault()) return { kind: 'missing' };
  try {
    const file = openJsonObjectFile(path);
    if (file.kind !== 'object' || file.object.version === 1) return file;
    return { kind: 'broken', text: JSON.stringify(file.object, null, 2) };
  } catch (error) {
    return { kind: 'unreadable', error };
  }
}
