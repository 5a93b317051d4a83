import { computed } from '@preact/signals';
import { vaultStore } from '../../bridge/vaultStore';
import { filePathSet, folderPathSet, vaultFilePaths } from '../../bridge/vaultTree';
import { dirName, pathFromFolder } from '../../shared/pathParts';
import { isRelativeLink, linkKey, pathInLink, wikilinkTargetOf } from '../../shared/text/linkText';
import { nameKey } from '../../shared/text/searchKey';
import { withFallback } from '../../shared/withFallback';
import { cacheUntilChange } from './cacheUntilChange';
import { propertiesRevision } from './propertiesRevision';

const noteKey = (path: string) => nameKey(path).replace(/\.(?:md|markdown)$/, '');

/** The vault's files by their whole paths, as links may write them. */
const filesByKey = computed(() => new Map(vaultFilePaths.value.map((path) => [noteKey(path), path])));

/** The file of exactly this path, in any spelling and with or without ".md". */
function fileAt(path: string | null): string | null {
  if (path === null) return null;
  const exact = [path, `${path}.md`].find((name) => filePathSet.value.has(name));
  return exact ?? filesByKey.value.get(noteKey(path)) ?? null;
}

/** What a link names in the folder of its note `from`, or else by a path from the vault's root. */
function fileBeside(link: string, from: string): string | null {
  return fileAt(pathFromFolder(dirName(from), link)) ?? fileAt(pathFromFolder('', link));
}

/** A path may have the "#" in it with which the place in a file begins. */
function fileWithHash(text: string, from: string): string | null {
  const names = [wikilinkTargetOf(text), linkKey(text)].map(pathInLink).filter((name) => name.includes('#'));
  return names.map((name) => fileBeside(name, from)).find((path) => path !== null) ?? null;
}

/**
 * Makes a function that answers which file a link in the note `from` leads to; null when there is none. Heading and
 * alias don't matter. The host has the say, and is asked once for each link until what `follow` reads has changed. Only
 * what is relative by its syntax is looked for beside the note first, all else when the host knows nothing.
 */
export function linkResolver(follow: () => unknown): (text: string, from?: string) => string | null {
  const pathOf = cacheUntilChange((key) => vaultStore().resolveTarget(key), follow);
  return (text, from = '') => {
    const key = linkKey(text);
    if (key === '') return null;
    const near = fileWithHash(text, from) ?? (isRelativeLink(key) ? fileBeside(key, from) : null);
    return near ?? withFallback(() => pathOf(key.replace(/^\.\//, '')), null) ?? fileBeside(key, from);
  };
}

/** The file that a link in the note `from` leads to. A host may know notes by more than paths, such as their aliases. */
export const resolveLinkTarget = linkResolver(() => propertiesRevision.value);

/** The folder that an address, or a link with "/" at its end, names in the note `from`. */
export function linkedFolder(text: string, from = ''): string | null {
  const name = pathInLink(linkKey(text));
  if (!isRelativeLink(name) && !name.endsWith('/')) return null;
  const paths = [dirName(from), ''].map((folder) => pathFromFolder(folder, name));
  return paths.find((path) => path && folderPathSet.peek().has(path)) ?? null;
}

/** What a link would lose of a path, or take for something else. */
export const unlinkable = /^\s|\s$|[[\]|#]/;

const withoutMd = (path: string) => path.replace(/\.md$/i, '');

/**
 * What a link in the note `from` says to lead to a file: `preferred`, or else as much of its path as that takes. Null when
 * nothing leads there, such as to a name with a "#".
 */
export function linkTextTo(path: string, from = '', preferred = withoutMd(path)): string | null {
  const names = path.split('/');
  const ends = names.map((_, index) => names.slice(index).join('/'));
  const texts = [preferred, ...[path, `/${path}`, ...ends].flatMap((text) => [withoutMd(text), text])];
  return texts.find((text) => !unlinkable.test(text) && resolveLinkTarget(text, from) === path) ?? null;
}

/** A link in the note `from` that leads to a file. It begins with `preferred` where that is enough. */
export function wikilinkTo(path: string, from?: string, preferred?: string, alias = ''): string {
  return `[[${linkTextTo(path, from, preferred) ?? withoutMd(path)}${alias && `|${alias}`}]]`;
}
