const parts: Readonly<Record<string, string>> = { '**/': '(?:.*/)?', '**': '.*', '*': '[^/]*', '?': '[^/]' };

/** A glob over vault paths: "**" goes through folders, "*" and "?" stay within a name. */
export function globPattern(glob: string): RegExp {
  const source = glob.replace(/\*\*\/|\*\*|[*?]|[\\^$.+()[\]{}|/]/g, (sign) => parts[sign] ?? `\\${sign}`);
  return new RegExp(`^${source}$`, 's');
}
