import { type FSWatcher, watch } from 'node:fs';
import { join, sep } from 'node:path';
import { errorCode } from './diskErrors';

/** Other programs write in pieces: a file is reported once nothing has happened to it for this long. */
const quietMs = 100;

/** Systems that report everything below a folder. Elsewhere each folder needs a watcher of its own. */
const watchesBelow = process.platform === 'darwin' || process.platform === 'win32';

/** Tells where something changed below a folder, not what. It watches folders, never single files, of which there may be many. */
export class FolderWatch {
  private readonly watchers = new Map<string, FSWatcher>();
  private readonly heard = new Map<string, number>();
  private timer: NodeJS.Timeout | undefined;
  private hasWarned = false;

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
    this.forget(this.root);
  }

  private watch(folder: string, recursive: boolean): void {
    try {
      const watcher = watch(folder, { recursive }, (_, name) => this.hear(name === null ? folder : join(folder, name)));
      watcher.on('error', () => this.forget(folder));
      this.watchers.set(folder, watcher);
    } catch (error) {
      this.warn(errorCode(error) ?? String(error));
    }
  }

  private hear(place: string): void {
    // The folder of this name may be another one by now. Whoever lists it adds it again.
    if (place !== this.root && this.watchers.has(place)) this.forget(place);
    this.heard.set(place, Date.now());
    this.timer ??= setTimeout(() => this.reportQuiet(), quietMs);
  }

  private reportQuiet(): void {
    const now = Date.now();
    const quiet = [...this.heard].filter(([, at]) => now - at >= quietMs).map(([place]) => place);
    for (const place of quiet) this.heard.delete(place);
    this.timer = this.heard.size > 0 ? setTimeout(() => this.reportQuiet(), quietMs) : undefined;
    if (quiet.length > 0) this.report(quiet);
  }

  private forget(folder: string): void {
    for (const [place, watcher] of this.watchers) {
      if (place !== folder && !place.startsWith(folder + sep)) continue;
      watcher.close();
      this.watchers.delete(place);
    }
  }

  private warn(reason: string): void {
    if (this.hasWarned) return;
    this.hasWarned = true;
    console.warn(`Some folders can't be watched (${reason}): what other programs change there shows after a reload.`);
  }
}
