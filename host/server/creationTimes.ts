import { mkdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { isInside } from '../core/vaultPath';
import { replaceFile } from './replaceFile';

/** Hidden, so that nobody is told of its changes. */
const place = join('.orvu', 'cache', '.created.json');
const saveDelayMs = 1000;

/**
 * When files were made. A file that is saved by replacing it counts as new for the disk, and lists sorted by age would
 * jump; so its first time is kept here.
 */
export class CreationTimes {
  private readonly times: Map<string, number>;
  private timer: NodeJS.Timeout | undefined;

  constructor(private readonly root: string) {
    this.times = new Map(readTimes(join(root, place)));
  }

  get(path: string): number | undefined {
    return this.times.get(path);
  }

  /** Keeps the first time that is told of a path. */
  keep(path: string, created: number): void {
    if (this.times.has(path) || created <= 0) return;
    this.times.set(path, created);
    this.saveSoon();
  }

  moved(from: string, to: string): void {
    for (const [path, created] of [...this.times]) {
      if (path !== from && !isInside(path, from)) continue;
      this.times.delete(path);
      this.times.set(to + path.slice(from.length), created);
      this.saveSoon();
    }
  }

  /** Writes what still waits. */
  close(): void {
    if (!this.timer) return;
    clearTimeout(this.timer);
    this.save();
  }

  private saveSoon(): void {
    this.timer ??= setTimeout(() => this.save(), saveDelayMs);
  }

  private save(): void {
    this.timer = undefined;
    try {
      const file = join(this.root, place);
      mkdirSync(dirname(file), { recursive: true });
      replaceFile(file, new TextEncoder().encode(JSON.stringify([...this.times])));
    } catch (error) {
      // Only the order by age suffers.
      console.warn(`Creation times can't be kept: ${error}`);
    }
  }
}

function readTimes(file: string): [string, number][] {
  try {
    const list: unknown = JSON.parse(readFileSync(file, 'utf8'));
    return Array.isArray(list) ? list.filter(isEntry) : [];
  } catch {
    return [];
  }
}

function isEntry(value: unknown): value is [string, number] {
  return Array.isArray(value) && typeof value[0] === 'string' && typeof value[1] === 'number';
}
