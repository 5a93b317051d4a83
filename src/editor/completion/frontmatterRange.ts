import type { EditorState } from '@codemirror/state';
import { closesFrontmatter, opensFrontmatter } from '../../shared/text/frontmatterBounds';

/** So far down the end of the properties is looked for. */
const frontmatterScanLines = 200;

/** Lines of a note, by number. Both ends count in. */
export interface LineRange {
  readonly first: number;
  readonly last: number;
}

/** The lines of the properties that the position stands in, or null. Without a closing line they go on for a while. */
export function frontmatterRange(state: EditorState, position: number): LineRange | null {
  const { doc } = state;
  const at = doc.lineAt(position).number;
  const end = Math.min(doc.lines, frontmatterScanLines + 1);
  if (at < 2 || at > end || !opensFrontmatter(doc.line(1).text)) return null;
  for (let number = 2; number <= end; number += 1) {
    if (!closesFrontmatter(doc.line(number).text)) continue;
    return at < number ? { first: 2, last: number - 1 } : null;
  }
  return { first: 2, last: end };
}
