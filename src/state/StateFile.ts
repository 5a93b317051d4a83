import { errorText } from '../bridge/hostErrors';
import { type JsonObjectFile, openJsonObjectFile } from '../bridge/userFiles';
import { currentVault } from '../bridge/vaultSettings';
import { vaultStore } from '../bridge/vaultStore';
import { mergeChanges, sameJson } from '../shared/mergeChanges';
import { toastError } from '../shared/toast/toast';

interface StateFileOptions<T> {
  readonly path: () => string;
  /** The record that a stored object means. Null for one of a version that isn't known here. */
  readonly read: (stored: Readonly<Record<string, unknown>>) => T | null;
  readonly defaults: T;
  /** What a first file begins with, when not with the defaults. It fails while that can't be told. */
  readonly takeOver?: () => T;
  /** Whether a first file is written as soon as the record is used, and not with the first change. */
  readonly isWrittenAtOnce?: boolean;
  readonly saveDelayMs: number;
  readonly endsWithNewline?: boolean;
  /** Drops what the record need not say any more, before it is written. */
  readonly tidy?: (record: T) => T;
  /** Called when the file holds something new, by whomever. `isNews` when the record changed by it. */
  readonly onStored?: (isNews: boolean) => void;
  /** Whether the user hears that it can't be saved. */
  readonly isTold?: boolean;
}

const firstRetryMs = 5000;
const longestRetryMs = 60_000;

/** The files that can't be saved at the moment: one message does for all, until all are saved. */
const refused = new Set<object>();
let dismissRefusal: (() => void) | undefined;

/**
 * A record in a JSON file of its own, which other devices and programs change too: read at first use, changed in memory,
 * written a moment after the last change. Each time the file is read, what is new there joins what was changed here, entry
 * by entry; no write takes back or removes what this page didn't change. A file that is missing for a moment, or can't be
 * understood, says nothing: its text is kept in a copy before it is replaced. What can't be written is tried again.
 */
export class StateFile<T extends object> {
  readonly #options: StateFileOptions<T>;
  #record: T;
  /** What the file held when it was last read or written. */
  #stored: T;
  #isRead = false;
  /** Whether there ever was a file. */
  #wasFound = false;
  #isUnsaved = false;
  #isLegible = true;
  /** The last text that was put into a copy. */
  #keptText: string | undefined;
  #retryMs = firstRetryMs;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(options: StateFileOptions<T>) {
    this.#options = options;
    this.#record = options.defaults;
    this.#stored = options.defaults;
  }

  get path(): string {
    return this.#options.path();
  }

  get record(): T {
    if (!this.#isRead) this.#readFirst();
    return this.#record;
  }

  /** What the file is known to hold. */
  get stored(): T {
    return this.#stored;
  }

  /** False while the file holds something that can't be read. */
  get isLegible(): boolean {
    return this.#isLegible;
  }

  /** Replaces top-level fields. */
  patch(changes: Partial<T>): void {
    this.#record = { ...this.record, ...changes };
    this.#isUnsaved = true;
    this.#reloadIn(this.#options.saveDelayMs);
  }

  /** Writes now if anything is unsaved. No failure reaches the caller. */
  flush(): void {
    clearTimeout(this.#timer);
    if (!this.#isUnsaved || !currentVault()) return;
    this.#record = this.#options.tidy?.(this.#record) ?? this.#record;
    const file = this.#takeIn();
    try {
      if (file.kind !== 'object' || !sameJson(this.#record, this.#stored)) this.#write(file);
    } catch (error) {
      this.#tellOfRefusal(error);
      this.#tryLater();
      return;
    }
    if (refused.delete(this) && refused.size === 0) dismissRefusal?.();
    this.#retryMs = firstRetryMs;
    this.#isUnsaved = false;
  }

  /** Takes in what others changed, and writes what is unsaved here. */
  reload(): void {
    if (this.#isUnsaved) this.flush();
    else if (this.#takeIn().kind === 'unreadable') this.#tryLater();
  }

  #readFirst(): void {
    this.reload();
    this.#isRead = true;
    if (this.#wasFound || !this.#isLegible || !this.#options.isWrittenAtOnce) return;
    this.#isUnsaved = true;
    this.flush();
  }

  #reloadIn(delayMs: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.reload(), delayMs);
  }

  #tryLater(): void {
    this.#reloadIn(this.#retryMs);
    this.#retryMs = Math.min(longestRetryMs, 2 * this.#retryMs);
  }

  /** Reads the file, and joins what is new there with what was changed here. */
  #takeIn(): JsonObjectFile {
    const { file, record } = this.#find();
    this.#isLegible = file.kind === 'object' || file.kind === 'missing';
    this.#wasFound ||= file.kind === 'object' || file.kind === 'broken';
    if (!record || sameJson(record, this.#stored)) return file;
    const before = this.#record;
    this.#record = mergeChanges(this.#stored, before, record) as T;
    this.#stored = record;
    if (this.#isRead) this.#options.onStored?.(this.#record !== before);
    return file;
  }

  /** The record is null where the file says nothing about it. */
  #find(): { readonly file: JsonObjectFile; readonly record: T | null } {
    const { read, takeOver, defaults } = this.#options;
    if (!currentVault()) return { file: { kind: 'missing' }, record: null };
    try {
      const file = openJsonObjectFile(this.path);
      if (file.kind === 'missing' && !this.#wasFound) return { file, record: takeOver?.() ?? defaults };
      const record = file.kind === 'object' ? read(file.object) : null;
      if (record || file.kind !== 'object') return { file, record };
      return { file: { kind: 'broken', text: JSON.stringify(file.object, null, 2) }, record };
    } catch (error) {
      return { file: { kind: 'unreadable', error }, record: null };
    }
  }

  #write(file: JsonObjectFile): void {
    // There may be settings in what can't be read.
    if (file.kind === 'unreadable') throw file.error;
    const { path } = this;
    if (file.kind === 'broken' && file.text !== this.#keptText) {
      const copy = vaultStore().conflictSidecar(path, file.text, '', 'external');
      this.#keptText = file.text;
      toastError(`${path} could not be read; its text is kept in ${copy}`);
    }
    const end = this.#options.endsWithNewline ? '\n' : '';
    vaultStore().write(path, JSON.stringify(this.#record, null, 2) + end, null);
    this.#wasFound = true;
    this.#stored = this.#record;
    this.#options.onStored?.(false);
  }

  #tellOfRefusal(error: unknown): void {
    if (!this.#options.isTold) return;
    if (refused.size === 0) dismissRefusal = toastError(`Settings can't be saved yet: ${errorText(error)}`);
    refused.add(this);
  }
}
