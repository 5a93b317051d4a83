import { type NoteBlock, type NoteLink, readBlocks } from './noteBlocks';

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

/**
 * Reads a note as the editor does: nothing inside code, comments, math or properties counts. Headings inside quotes and
 * lists belong to these, not to the note.
 */
export function readNoteText(text: string): NoteText {
  return textOf(readBlocks(text).blocks);
}

/** What stands in all blocks of a note. */
export function textOf(blocks: readonly NoteBlock[]): NoteText {
  const found = { headings: [], tags: [], links: [], blocks: [], tasks: [] } as {
    -readonly [Part in keyof NoteText]: NoteText[Part][number][];
  };
  for (const { from: start, heading, facts } of blocks) {
    if (heading) found.headings.push({ ...heading, from: start + heading.from });
    if (!facts) continue;
    for (const tag of facts.tags) found.tags.push(tag);
    for (const link of facts.links) found.links.push({ ...link, from: start + link.from, to: start + link.to });
    for (const name of facts.blocks) found.blocks.push(name);
    for (const isDone of facts.tasks) found.tasks.push(isDone);
  }
  return found;
}
