import { isInside } from '../core/vaultPath';

/** Hidden, so that nobody is told of its changes. A line for each time that is kept (`["path", 1760000000000]`) or dropped (null). */
const linesPath = '.orvu/cache/.created';

/** What keeping the times takes of the vault's files. */
interface LineFiles {
  read(path: string): Uint8Array;
  /** Adds to the end of a file, which is made when missing. */
  append(path: string, text: string): void;
}

/**
 * When files were made. A file that is saved by replacing it counts as new for the disk, and lists sorted by age would
 * jump; so its first time is kept here. Lines are only ever added, so several hosts can share the file.
 */
export class CreationTimes {
  private readonly times = new Map<string, number>();

  constructor(private readonly files: LineFiles) {
    for (const [path, created] of readLines(files)) {
      if (created === null) this.times.delete(path);
      else this.times.set(path, Math.min(created, this.get(path)));
    }
  }

  /** Infinity where nothing is kept. */
  get(path: string): number {
    return this.times.get(path) ?? Number.POSITIVE_INFINITY;
  }

  /** Keeps the first time that is told of a path. Settings have no age that anybody looks at. */
  keep(path: string, created: number): void {
    if (!this.times.has(path) && !isInside(path, '.orvu')) this.write([[path, created]]);
  }

  /** For a file that is gone: another one may get its name. */
  drop(path: string): void {
    if (this.times.has(path)) this.write([[path, null]]);
  }

  moved(from: string, to: string): void {
    const moved = [...this.times].filter(([path]) => path === from || isInside(path, from));
    this.write(
      moved.flatMap(([path, created]): Line[] => [
        [path, null],
        [to + path.slice(from.length), created],
      ]),
    );
  }

  private write(lines: readonly Line[]): void {
    if (lines.length === 0) return;
    for (const [path, created] of lines) {
      if (created === null) this.times.delete(path);
      else this.times.set(path, created);
    }
    try {
      this.files.append(linesPath, lines.map((line) => `${JSON.stringify(line)}\n`).join(''));
    } catch (error) {
      // Only the order by age suffers.
      console.warn(`Creation times can't be kept: ${error}`);
    }
  }
}

type Line = readonly [path: string, created: number | null];

function readLines(files: LineFiles): Line[] {
  try {
    return new TextDecoder().decode(files.read(linesPath)).split('\n').flatMap(readLine);
  } catch {
    return [];
  }
}

/** Nothing for a line that a crash cut off. */
function readLine(text: string): Line[] {
  try {
    const [path, created]: unknown[] = JSON.parse(text);
    return typeof path === 'string' && (typeof created === 'number' || created === null) ? [[path, created]] : [];
  } catch {
    return [];
  }
}
