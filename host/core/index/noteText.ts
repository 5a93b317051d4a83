import { markdownNodeNames } from '../../../src/editor/dialect/nodeNames';
import { headingText } from './headingText';
import { parseOutline } from './outlineParser';

/** What stands in a note's text. Positions count from the text's start, in UTF-16 units. */
export interface NoteText {
  readonly headings: readonly { readonly level: number; readonly text: string; readonly from: number }[];
  /** Without "#", as often as they stand there. */
  readonly tags: readonly string[];
  /** Wikilinks and embeds, with what stands before their "|". */
  readonly links: readonly NoteLink[];
  /** Without "^". */
  readonly blocks: readonly string[];
  /** Whether each task box is ticked. */
  readonly tasks: readonly boolean[];
}

interface NoteLink {
  readonly target: string;
  readonly embed: boolean;
  readonly from: number;
  readonly to: number;
}

/** Nobody finds a way through more of them, and each takes its time. */
const mostHeadings = 10_000;

const { tag, blockId, embed, wikilinkTarget } = markdownNodeNames;
const headingLevels: ReadonlyMap<string, number> = new Map([
  ...[1, 2, 3, 4, 5, 6].map((level) => [`ATXHeading${level}`, level] as const),
  ...[1, 2].map((level) => [`SetextHeading${level}`, level] as const),
]);

/**
 * Reads a note as the editor does: nothing inside code, comments, math or properties counts. Headings inside quotes and
 * lists belong to these, not to the note.
 */
export function readNoteText(text: string): NoteText {
  const found = { headings: [], tags: [], links: [], blocks: [], tasks: [] } as {
    -readonly [Part in keyof NoteText]: NoteText[Part][number][];
  };
  parseOutline(text)?.iterate({
    enter(node) {
      const { name, from, to } = node;
      const level = headingLevels.get(name);
      if (name === tag) found.tags.push(text.slice(from + 1, to));
      else if (name === blockId) found.blocks.push(text.slice(from + 1, to));
      else if (name === 'TaskMarker') found.tasks.push(text[from + 1] !== ' ');
      else if (name === wikilinkTarget) {
        found.links.push({ target: text.slice(from, to), embed: node.node.parent?.name === embed, from, to });
      } else if (level && node.node.parent?.name === 'Document' && found.headings.length < mostHeadings) {
        found.headings.push({ level, text: headingText(text.slice(from, to)), from });
      }
    },
  });
  return found;
}
