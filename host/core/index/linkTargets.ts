import { baseName, pathFromFolder } from '../../../src/shared/pathParts';
import { isRelativeLink } from '../../../src/shared/text/linkText';
import { nameKey } from '../../../src/shared/text/searchKey';

/** The files of the vault by the names that links give them. */
export class LinkTargets {
  private readonly byName = new Map<string, string[]>();

  add(path: string): void {
    const name = linkKey(path);
    const paths = this.byName.get(name);
    if (!paths) this.byName.set(name, [path]);
    else if (!paths.includes(path)) paths.push(path);
  }

  remove(path: string): void {
    const name = linkKey(path);
    const left = this.byName.get(name)?.filter((other) => other !== path) ?? [];
    if (left.length > 0) this.byName.set(name, left);
    else this.byName.delete(name);
  }

  /** The files of exactly this name, in any folder. */
  named(name: string): string[] {
    return (this.byName.get(linkKey(name)) ?? []).filter((path) => baseName(path) === name).sort();
  }

  /** The file that a link names from the folder of its note, with or without ".md"; null when there is none, or "/" at its end. */
  beside(link: string, folder: string): string | null {
    const path = link.endsWith('/') ? null : pathFromFolder(folder, link);
    if (path === null) return null;
    const paths = this.byName.get(linkKey(path)) ?? [];
    const exact = paths.find((other) => other === path) ?? paths.find((other) => other === `${path}.md`);
    return exact ?? paths.find((other) => plain(other) === plain(path)) ?? null;
  }

  /**
   * What a link leads to that stands in a note of the folder: first what "./" and the like name from there, then what it
   * names from the vault's root. Else a name or the end of a path means any file, in any case of its letters, and of
   * several the one with the fewest folders, then the first by path.
   */
  find(link: string, folder = ''): string | null {
    const text = link.replace(/^(?:\.{0,2}\/)+/, '');
    if (text.endsWith('/')) return null;
    const near = (isRelativeLink(link) ? this.beside(link, folder) : null) ?? this.beside(text, '');
    if (near !== null) return near;
    const paths = this.byName.get(linkKey(text)) ?? [];
    const end = `/${plain(text)}`;
    const matching = paths.filter((path) => `/${plain(path)}`.endsWith(end));
    return matching.reduce<string | null>((best, path) => (best === null || isNearer(path, best) ? path : best), null);
  }
}

/** What a link text and the paths that it may mean have in common: the last name, in one spelling. */
export function linkKey(path: string): string {
  return plain(baseName(path.replace(/\/$/, '')));
}

/** Notes need no extension. */
function plain(path: string): string {
  return nameKey(path).replace(/\.(?:md|markdown)$/, '');
}

function isNearer(path: string, other: string): boolean {
  const folders = path.split('/').length - other.split('/').length;
  return folders === 0 ? path < other : folders < 0;
}
