/** A note cut into its properties and its text. The four parts together are the note again. */
export interface SplitNote {
  /** The line "---" that opens the properties, with its line break. */
  readonly open: string;
  readonly yaml: string;
  readonly close: string;
  readonly body: string;
}

/**
 * Cuts a note that begins with a closed block of properties; null for any other. The rules are those of the editor's
 * grammar: a byte-order mark may come first, and blanks may follow the closing "---".
 */
export function splitFrontmatter(text: string): SplitNote | null {
  const open = /^\uFEFF?---\r?\n/.exec(text)?.[0];
  if (open === undefined) return null;
  // Looks from the first line's own break, so that the second line may close the block at once.
  const closing = /\n---[ \t\r]*(?:\n|$)/g;
  closing.lastIndex = open.length - 1;
  const match = closing.exec(text);
  if (!match) return null;
  const closeFrom = match.index + 1;
  return {
    open,
    yaml: text.slice(open.length, closeFrom),
    close: text.slice(closeFrom, closing.lastIndex),
    body: text.slice(closing.lastIndex),
  };
}
