import { findFrontmatter } from './frontmatterBounds';

/** A note cut into its properties and its text. The four parts together are the note again. */
export interface SplitNote {
  /** The line "---" that opens the properties, with its line break. */
  readonly open: string;
  readonly yaml: string;
  readonly close: string;
  readonly body: string;
}

/** Cuts a note that begins with a closed block of properties; null for any other. */
export function splitFrontmatter(text: string): SplitNote | null {
  const block = findFrontmatter(text);
  if (!block?.closed) return null;
  const { yaml, from, to, end } = block;
  return { open: text.slice(0, from), yaml, close: text.slice(to, end), body: text.slice(end) };
}
