/*
 * Works on paths as plain text with "/" as the only separator, and never asks a file system.
 * `join` and `relative` resolve "." and ".." first; the others look at the text as it stands.
 */
import { baseName } from '../../shared/pathParts';

const withoutTrailingSlashes = (path: string): string => path.replace(/\/+$/, '');

/** Drops empty and "." segments and takes back a folder for each "..". */
function normalised(path: string): string {
  const segments: string[] = [];
  for (const segment of path.split('/')) {
    if (segment === '' || segment === '.') continue;
    // A ".." with nothing left to take back is dropped in an absolute path, which cannot rise
    // above its root, and kept in a relative one: 'a/../../b' gives '../b'.
    if (segment === '..' && segments.length > 0 && segments.at(-1) !== '..') segments.pop();
    else if (segment !== '..' || !path.startsWith('/')) segments.push(segment);
  }
  return `${path.startsWith('/') ? '/' : ''}${segments.join('/')}`;
}

const segmentsOf = (path: string): string[] => normalised(path).split('/').filter(Boolean);

const functions = {
  sep: '/',

  basename(path: string, extension = ''): string {
    const name = baseName(withoutTrailingSlashes(path));
    // A name that is nothing but the extension stays whole, so '.md' does not become empty.
    return extension && name !== extension && name.endsWith(extension) ? name.slice(0, -extension.length) : name;
  },

  dirname(path: string): string {
    const trimmed = withoutTrailingSlashes(path);
    const slash = trimmed.lastIndexOf('/');
    if (slash < 0) return '.';
    return slash === 0 ? '/' : trimmed.slice(0, slash);
  },

  extname(path: string): string {
    const name = baseName(path);
    const dot = name.lastIndexOf('.');
    // A dot at index 0 marks a hidden file, not an extension.
    return dot > 0 ? name.slice(dot) : '';
  },

  isAbsolute: (path: string): boolean => path.startsWith('/'),

  join: (...parts: string[]): string => normalised(parts.filter(Boolean).join('/')) || '.',

  relative(from: string, to: string): string {
    const start = segmentsOf(from);
    const end = segmentsOf(to);
    let common = 0;
    // From '/v/a/b' to '/v/c/d.md' one segment is shared, so two ".." precede 'c/d.md'. If `end`
    // runs out first, undefined ends the loop.
    while (common < start.length && start[common] === end[common]) common++;
    return [...start.slice(common).map(() => '..'), ...end.slice(common)].join('/');
  },
};

/** The desktop build's functions on absolute paths. Paths of the vault have their own, in `bridge/paths`. */
export const pathModule = { ...functions, posix: functions };
