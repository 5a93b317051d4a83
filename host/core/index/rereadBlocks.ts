import { commonPrefixLength, commonSuffixLength } from '../commonAffixes';
import { headingLimit, type NoteBlock, type NoteReading, readBlocks } from './noteBlocks';

/** How far behind a change is read at first, in characters. Only an opened code block or the like changes more. */
const firstReach = 500;

/**
 * Reads the next version of a text: only the blocks around what has changed, with the same result as `readBlocks`.
 *
 * That an outermost block begins in a line can be told from what stands before, this line and the next one. What the block
 * is, and all that follows, doesn't depend on what stands before; only properties must be at the very start.
 */
export function rereadBlocks(before: NoteReading, text: string): NoteReading {
  const reading = before.isWhole ? readAround(before, text) : null;
  const isWhole = reading?.isWhole && reading.blocks.filter(({ heading }) => heading).length <= headingLimit;
  return reading && isWhole ? reading : readBlocks(text);
}

function readAround(before: NoteReading, text: string): NoteReading {
  const start = commonPrefixLength(before.text, text);
  const same = text.length - commonSuffixLength(before.text, text, start);
  const growth = text.length - before.text.length;
  // Two blocks have at least two lines, which are as they were.
  const kept = Math.max(0, before.blocks.findLastIndex(({ from }) => from <= start) - 2);
  const from = kept > 0 ? (before.blocks[kept]?.from ?? 0) : 0;

  for (let reach = firstReach; ; reach *= 8) {
    const to = text.indexOf('\n', same + reach) + 1 || text.length;
    const part = readPart(text, from, to, before.stepsLeft);
    const meeting = findMeeting(before.blocks, part.blocks, same, growth);
    if (!meeting && to < text.length && part.isWhole) continue;
    const blocks = [
      ...before.blocks.slice(0, kept),
      ...part.blocks.slice(0, meeting?.index),
      ...(meeting ? before.blocks.slice(meeting.old).map((block) => moved(block, growth)) : []),
    ];
    return { ...part, text, blocks };
  }
}

/** The first block behind the change that begins where one began before: from there on, all is as it was. */
function findMeeting(
  before: readonly NoteBlock[],
  part: readonly NoteBlock[],
  same: number,
  growth: number,
): { readonly index: number; readonly old: number } | null {
  let old = 0;
  // The last block may go on behind the part, and so its beginning says nothing yet.
  for (const [index, { from }] of part.slice(0, -1).entries()) {
    while ((before[old]?.from ?? Number.POSITIVE_INFINITY) + growth < from) old++;
    const isAtVeryStart = from === 0 || from === growth;
    if (from >= same && !isAtVeryStart && before[old]?.from === from - growth) return { index, old };
  }
  return null;
}

/** What is found must not keep this version's whole text in memory: with the line break before it, the part is a copy. */
function readPart(text: string, from: number, to: number, steps: number): NoteReading {
  if (from === 0) return readBlocks(text.slice(0, to), steps);
  // The line break also keeps a rule "---" from looking like the start of properties.
  const reading = readBlocks(`\n${text.slice(from, to)}`, steps);
  return { ...reading, blocks: reading.blocks.map((block) => moved(block, from - 1)) };
}

function moved({ from, heading, facts }: NoteBlock, by: number): NoteBlock {
  return { from: from + by, heading, facts };
}
