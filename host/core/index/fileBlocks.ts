import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { decodeUtf8 } from '../decodeUtf8';
import { daysIn } from './days';
import { addressedNames } from './markdownAddresses';
import { type NoteBlock, type NoteReading, readBlocks } from './noteBlocks';

/** A block of a note's file. Its place and that of its heading count in bytes; those of its links mean nothing. */
export interface FileBlock extends NoteBlock {
  /** The days that it names; none for the properties. */
  readonly days: readonly string[];
  /** The files that its Markdown links and pictures may name. */
  readonly addressed: readonly string[];
}

export interface FileReading extends NoteReading {
  readonly bytes: Uint8Array;
  readonly blocks: readonly FileBlock[];
}

const encoder = new TextEncoder();

/** Reads a note's file, or its lines between two places. Fails where these are not UTF-8. */
export function readFileBlocks(bytes: Uint8Array, from = 0, to = bytes.length, steps?: number): FileReading {
  // With the line break before them, which keeps a rule "---" from looking like the start of properties.
  const start = Math.max(0, from - 1);
  const text = decodeUtf8(bytes.subarray(start, to));
  const reading = readBlocks(text, steps);
  const bodyStart = findFrontmatter(text)?.end ?? 0;
  const isAscii = text.length === to - start;
  const sizeOf = (first: number, end: number) =>
    isAscii ? end - first : encoder.encode(text.slice(first, end)).length;
  let position = 0;
  let place = start;
  const blocks = reading.blocks.map(({ from: line, heading, facts }, index) => {
    place += sizeOf(position, line);
    position = line;
    const body = text.slice(Math.max(line, bodyStart), reading.blocks[index + 1]?.from);
    return {
      from: place,
      heading: heading && { ...heading, from: sizeOf(line, line + heading.from) },
      facts,
      days: daysIn(body),
      addressed: addressedNames(body),
    };
  });
  return { ...reading, bytes, blocks };
}

/** The text of the first block: the properties, if there are any. */
export function headOf({ bytes, blocks }: FileReading): string {
  return decodeUtf8(bytes.subarray(0, blocks[1]?.from));
}
