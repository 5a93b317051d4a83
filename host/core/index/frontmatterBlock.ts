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

/**
 * Finds the block at the very start of a text, or after its byte-order mark. The first line is "---" alone; the second
 * "---" may have blanks after it, but none before.
 */
export function findFrontmatter(text: string): FrontmatterBlock | null {
  const opening = /^\uFEFF?---\r?(?:\n|$)/.exec(text)?.[0];
  if (opening === undefined) return null;
  const from = opening.length;
  // Looks from the first line's own break, so that the second line may close the block at once.
  const closing = /\n---[ \t\r]*(?:\n|$)/g;
  closing.lastIndex = from - 1;
  const match = opening.endsWith('\n') ? closing.exec(text) : null;
  if (!match) return { yaml: text.slice(from), from, to: text.length, end: text.length, closed: false };
  const to = match.index + 1;
  return { yaml: text.slice(from, to), from, to, end: closing.lastIndex, closed: true };
}
