import { computed } from '@preact/signals';
import { vaultStore } from '../../bridge/vaultStore';
import { filePathSet, vaultFilePaths } from '../../bridge/vaultTree';
import { dirName, fileStem, pathFromFolder } from '../../shared/pathParts';
import { linkKey } from '../../shared/text/linkText';
import { searchKey } from '../../shared/text/searchKey';
import { cacheUntilChange } from './cacheUntilChange';
import { propertiesRevision } from './propertiesRevision';
import { withFallback } from './withFallback';

/** A host may resolve by more than paths, such as a note's aliases: they can give a link another target. */
const pathOf = cacheUntilChange(
  (key) => vaultStore().resolveTarget(key),
  () => propertiesRevision.value,
);

const noteKey = (path: string) => searchKey(path).replace(/\.(?:md|markdown)$/, '');

/** The vault's files by their whole paths, as links may write them. */
const filesByKey = computed(() => new Map(vaultFilePaths.value.map((path) => [noteKey(path), path])));

/**
 * The file that a link leads to; null when there is none, or the host won't look for it. Heading and alias don't matter.
 * What the link names from the folder of its note `from` comes first, or folders with files of the same names would share
 * them.
 */
export function resolveLinkTarget(text: string, from = ''): string | null {
  const key = linkKey(text);
  return key === '' ? null : (fileBeside(key, from) ?? withFallback(() => pathOf(key), null));
}

/** What a link in the note `from` says to lead to a file: the name alone, unless that leads to another of the same name. */
export function linkNameOf(path: string, from = ''): string {
  const name = fileStem(path);
  return resolveLinkTarget(name, from) === path ? name : path.replace(/\.md$/i, '');
}

/** The file that a link names from the folder of its note; null when there is none. */
export function fileBeside(key: string, from: string): string | null {
  const path = from === '' ? null : pathFromFolder(dirName(from), key);
  if (path === null) return null;
  const exact = [path, `${path}.md`].find((name) => filePathSet.value.has(name));
  return exact ?? filesByKey.value.get(noteKey(path)) ?? null;
}
