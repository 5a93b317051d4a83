import { nameOf } from '../vaultPath';

/** The files of the vault by the names that links give them. */
export class LinkTargets {
  private readonly byName = new Map<string, string[]>();

  add(path: string): void {
    for (const name of namesOf(path)) {
      const paths = this.byName.get(name);
      if (!paths) this.byName.set(name, [path]);
      else if (!paths.includes(path)) paths.push(path);
    }
  }

  remove(path: string): void {
    for (const name of namesOf(path)) {
      const left = this.byName.get(name)?.filter((other) => other !== path) ?? [];
      if (left.length > 0) this.byName.set(name, left);
      else this.byName.delete(name);
    }
  }

  /** The files of exactly this name, in any folder. */
  named(name: string): string[] {
    return (this.byName.get(plain(name)) ?? []).filter((path) => nameOf(path) === name).sort();
  }

  /**
   * What a link leads to. A whole path, with or without ".md", means that file; a name or the end of a path means any
   * file, in any case of its letters, and of several the one with the fewest folders, then the first by path.
   */
  find(text: string): string | null {
    const paths = this.byName.get(lastName(text)) ?? [];
    const whole = paths.find((path) => path === text) ?? paths.find((path) => path === `${text}.md`);
    if (whole !== undefined) return whole;
    const end = `/${plain(text)}`;
    const matching = paths.filter((path) => wholeNames(path).some((name) => `/${name}`.endsWith(end)));
    return matching.reduce<string | null>((best, path) => (best === null || isNearer(path, best) ? path : best), null);
  }
}

/** The names by which links may call a file: its own, and a note's without extension. */
export function namesOf(path: string): string[] {
  return wholeNames(nameOf(path));
}

/** The name that decides which files a link may mean; one of `namesOf` each of them. */
export function lastName(text: string): string {
  return plain(nameOf(text));
}

function wholeNames(path: string): string[] {
  const name = plain(path);
  const note = name.replace(/\.(?:md|markdown)$/, '');
  return note === name ? [name] : [name, note];
}

/** Letters with accents may be written in two ways, and some disks change one into the other. */
function plain(text: string): string {
  return text.toLowerCase().normalize('NFC');
}

function isNearer(path: string, other: string): boolean {
  const folders = path.split('/').length - other.split('/').length;
  return folders === 0 ? path < other : folders < 0;
}
