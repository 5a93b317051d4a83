import { type FSWatcher, watch } from 'node:fs';
import { dirname, join } from 'node:path';
import { errorCode } from './diskErrors';

/** Other programs write in pieces: a file is reported once nothing has happened to it for this long. */
const quietMs = 100;
/** Some never stop writing. */
const longestWaitMs = 300;
const checkMs = 50;

/** After this many changes at a time there may have been more than the system could keep for us. */
const manyPlaces = 1000;

/** Systems that report everything below a folder. Elsewhere each folder needs a watcher of its own. */
const watchesBelow = process.platform === 'darwin' || process.platform === 'win32';

/** No more watchers, or files, for this program or this person. */
const limits = ['ENOSPC', 'EMFILE', 'ENFILE'];
const lookRoundMs = 10_000;

/**
 * Tells where something changed below a folder, not what; the folder itself stands for all it holds. It watches folders,
 * never single files, of which there may be many.
 */
export class FolderWatch {
  private readonly watchers = new Map<string, FSWatcher>();
  private readonly heard = new Map<string, { readonly first: number; readonly last: number }>();
  private timer: NodeJS.Timeout | undefined;
  private lookRound: NodeJS.Timeout | undefined;
  private mayHaveMissed = false;

  constructor(
    private readonly root: string,
    private readonly report: (places: readonly string[]) => void,
  ) {
    this.watch(root, watchesBelow);
  }

  /** From now on changes directly in this folder are reported. */
  add(folder: string): void {
    if (!watchesBelow && !this.watchers.has(folder)) this.watch(folder, false);
  }

  close(): void {
    clearTimeout(this.timer);
    clearInterval(this.lookRound);
    for (const watcher of this.watchers.values()) watcher.close();
    this.watchers.clear();
  }

  private watch(folder: string, recursive: boolean): void {
    try {
      const watcher = watch(folder, { recursive }, (_, name) => this.hear(name === null ? folder : join(folder, name)));
      watcher.on('error', () => this.forget(folder));
      this.watchers.set(folder, watcher);
    } catch (error) {
      if (limits.includes(errorCode(error) ?? '')) this.lookRoundRegularly();
    }
  }

  /** What can't be watched is looked at from time to time. */
  private lookRoundRegularly(): void {
    if (this.lookRound) return;
    console.warn('The system lets us watch no more folders: what other programs change may show some seconds late.');
    this.lookRound = setInterval(() => this.report([this.root]), lookRoundMs);
  }

  private hear(place: string): void {
    const now = Date.now();
    this.heard.set(place, { first: this.heard.get(place)?.first ?? now, last: now });
    this.timer ??= setTimeout(() => this.reportQuiet(), quietMs);
  }

  private reportQuiet(): void {
    const now = Date.now();
    const places = [...this.heard]
      .filter(([, { first, last }]) => now - last >= quietMs || now - first >= longestWaitMs)
      .map(([place]) => place);
    for (const place of places) this.heard.delete(place);
    this.timer = this.heard.size > 0 ? setTimeout(() => this.reportQuiet(), checkMs) : undefined;

    this.forgetMoved(places);
    if (places.length > 0) this.report(places);
    this.mayHaveMissed ||= places.length > manyPlaces;
    if (this.mayHaveMissed && !this.timer) {
      this.mayHaveMissed = false;
      this.report([this.root]);
    }
  }

  /** A folder of this name may be another one by now, and so may those in it. Whoever lists them adds them again. */
  private forgetMoved(places: readonly string[]): void {
    const moved = new Set(places.filter((place) => place !== this.root && this.watchers.has(place)));
    if (moved.size === 0) return;
    for (const folder of this.watchers.keys()) {
      for (let above = folder; above !== this.root && above !== dirname(above); above = dirname(above)) {
        if (moved.has(above)) this.forget(folder);
      }
    }
  }

  private forget(folder: string): void {
    this.watchers.get(folder)?.close();
    this.watchers.delete(folder);
  }
}
