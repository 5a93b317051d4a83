/** The block of properties at the head of a note: YAML between two lines "---". */
export interface FrontmatterBlock {
  /** The YAML between the two lines, with its last line break. */
  readonly yaml: string;
  /** Where the YAML begins and ends in the text. */
  readonly from: number;
  readonly to: number;
  /** Where the note's own text begins. */
  readonly end: number;
  /** False when no second "---" follows: the block runs to the end of the text then. */
  readonly closed: boolean;
}

/** Whether the first line of a note, without its line feed, opens frontmatter: "---" alone, after a byte-order mark or none. */
export function opensFrontmatter(line: string): boolean {
  return /^\uFEFF?---\r?$/.test(line);
}

/** Whether a later line, without its line feed, closes frontmatter: "---" with blanks after it, but none before. */
export function closesFrontmatter(line: string): boolean {
  return /^---[ \t\r]*$/.test(line);
}

/** Finds the block at the very start of a text, closed or not. */
export function findFrontmatter(text: string): FrontmatterBlock | null {
  const lineEnd = (start: number) => {
    const lineFeed = text.indexOf('\n', start);
    return lineFeed < 0 ? text.length : lineFeed;
  };
  const firstEnd = lineEnd(0);
  if (!opensFrontmatter(text.slice(0, firstEnd))) return null;
  const from = Math.min(firstEnd + 1, text.length);
  for (let to = from; to < text.length; ) {
    const end = lineEnd(to);
    if (closesFrontmatter(text.slice(to, end))) {
      return { yaml: text.slice(from, to), from, to, end: Math.min(end + 1, text.length), closed: true };
    }
    to = end + 1;
  }
  return { yaml: text.slice(from), from, to: text.length, end: text.length, closed: false };
}
