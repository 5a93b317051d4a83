import { memoize } from '../memoize';

/** Whether any pattern covers the whole path. `**` crosses folders, `*` and `?` stay within one. */
export function matchesAnyGlob(patterns: readonly string[], path: string): boolean {
  return patterns.some((pattern) => covers(piecesOf(pattern), path));
}

// Several "**" in a row mean no more than one.
const piece = /((?:\*\*\/)*\*\*(?!\/)(?:\*\*\/?)*)|(?:\*\*\/)+|[*?]|[^*?]+/g;

const piecesOf = memoize((glob: string): readonly string[] =>
  Array.from(glob.matchAll(piece), ([text, deep]) => (deep ? '**' : text.replace(/^(\*\*\/)+$/, '**/'))),
);

/**
 * Tries no wildcard twice at the same place. A regular expression would take hours for a few dozen "*", and the patterns of
 * a vault come from anybody.
 */
function covers(pieces: readonly string[], path: string): boolean {
  // Most paths are told apart by this alone.
  const last = pieces.at(-1) ?? '';
  if (!/^[*?]/.test(last) && !path.endsWith(last)) return false;
  const tried = new Set<number>();
  const fits = (index: number, at: number): boolean => {
    const piece = pieces[index];
    if (piece === undefined) return at === path.length;
    if (!piece.startsWith('*')) {
      const length = piece === '?' ? letterLength(path, at) : path.startsWith(piece, at) && piece.length;
      return length !== false && fits(index + 1, at + length);
    }
    const place = index * (path.length + 1) + at;
    if (tried.has(place)) return false;
    tried.add(place);
    if (fits(index + 1, at)) return true;
    if (piece === '**/') return path.includes('/', at) && fits(index, path.indexOf('/', at) + 1);
    return at < path.length && (piece === '**' || path[at] !== '/') && fits(index, at + 1);
  };
  return fits(0, 0);
}

/** False for a slash, and at the end. */
function letterLength(path: string, at: number): number | false {
  const letter = path.codePointAt(at);
  return letter !== undefined && letter !== 47 && (letter > 0xffff ? 2 : 1);
}
