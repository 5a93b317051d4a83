/** The last segment of a path. */
export function baseName(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1);
}

/** The folder that a path lies in; "" is the vault's root. */
export function dirName(path: string): string {
  return path.slice(0, Math.max(0, path.lastIndexOf('/')));
}

/** The path of a name in a folder. */
export function joinPath(folder: string, name: string): string {
  return folder ? `${folder}/${name}` : name;
}

/** Whether a path is the given file or folder, or lies anywhere in it. */
export function isAtOrUnder(path: string, place: string): boolean {
  return path === place || path.startsWith(`${place}/`);
}

/** Where a path lies after a file or folder was moved. One that the move doesn't touch stays. */
export function movedPath(path: string, from: string, to: string): string {
  return isAtOrUnder(path, from) ? to + path.slice(from.length) : path;
}

/** A name cut before its last dot: "a.b.md" gives "a.b" and ".md". A dot in front, as of ".env", is part of the stem. */
export function splitExtension(name: string): { readonly stem: string; readonly extension: string } {
  const dot = name.lastIndexOf('.');
  return dot > 0 ? { stem: name.slice(0, dot), extension: name.slice(dot) } : { stem: name, extension: '' };
}

/** The extension of a file in lower case; "" for names like "README" and ".gitignore". */
export function fileExtensionOf(path: string): string {
  return /[^/]\.([^./]*)$/.exec(path)?.[1]?.toLowerCase() ?? '';
}

/** The name of a file without its folder and extension. */
export function fileStem(path: string): string {
  return splitExtension(baseName(path)).stem;
}

/**
 * The vault path that a link names in a note of the folder: "../b.md" in "x/y" gives "x/b.md", "/b.md" in any folder
 * "b.md". Null for one that leads out of the vault.
 */
export function pathFromFolder(folder: string, link: string): string | null {
  const names = link.startsWith('/') || folder === '' ? [] : folder.split('/');
  for (const name of link.split('/')) {
    if (name === '..' && names.pop() === undefined) return null;
    if (!['', '.', '..'].includes(name)) names.push(name);
  }
  return names.join('/');
}
