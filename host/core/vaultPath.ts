import { failure } from './failures';

/**
 * The one rule for paths. Many come from notes, links and mail that other people wrote, so an odd one is refused and
 * never repaired. Gives the path back; "" is the vault's root.
 */
export function checkedPath(path: unknown): string {
  if (typeof path !== 'string') throw failure('a path must be a text');
  if (path !== '' && !isPlain(path)) throw failure(`no file of this vault can be called ${path}`);
  return path;
}

/** Like `checkedPath`, for what can't be the root. */
export function checkedFilePath(path: unknown): string {
  if (path === '') throw failure('a path is missing');
  return checkedPath(path);
}

function isPlain(path: string): boolean {
  if (path.includes('\\') || path.includes('\0')) return false;
  return path.split('/').every((segment) => segment !== '' && segment !== '.' && segment !== '..');
}

export function isInside(path: string, folder: string): boolean {
  return folder === '' ? path !== '' : path.startsWith(`${folder}/`);
}

/**
 * Whether a name takes part in lists, index and watching. Hidden files don't, but for the app's own folder, and neither
 * do the `node_modules` of a project kept in the vault. All of them can still be read by their path; a name with
 * a backslash, as carelessly packed archives leave behind, can't even be part of one.
 */
export function isTracked(name: string): boolean {
  return name === '.orvu' || !(name.startsWith('.') || name === 'node_modules' || name.includes('\\'));
}
