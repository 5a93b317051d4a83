import { headingLimit } from '../../../src/shared/fileLimits';
import { type FileBlock, type FileReading, readFileBlocks } from './fileBlocks';

/** How far behind a change is read at first, in bytes. Only an opened code block or the like changes more. */
const firstReach = 500;
const lineFeed = 10;

/**
 * Reads the next version of a file: only the blocks around what has changed, with the same result as `readFileBlocks`.
 * The rest isn't even decoded, which for a megabyte takes longer than all else.
 *
 * That an outermost block begins in a line can be told from what stands before, this line and the next one. What the block
 * is, and all that follows, doesn't depend on what stands before; only properties must be at the very start.
 */
export function rereadBlocks(before: FileReading, bytes: Uint8Array): FileReading {
  const reading = before.isWhole ? readAround(before, bytes) : null;
  const isWhole = reading?.isWhole && reading.blocks.filter(({ heading }) => heading).length <= headingLimit;
  return reading && isWhole ? reading : readFileBlocks(bytes);
}

function readAround(before: FileReading, bytes: Uint8Array): FileReading {
  const { start, end } = commonEnds(before.bytes, bytes);
  const same = bytes.length - end;
  const growth = bytes.length - before.bytes.length;
  // Two blocks have at least two lines, which are as they were.
  const kept = Math.max(0, before.blocks.findLastIndex(({ from }) => from <= start) - 2);
  const from = kept > 0 ? (before.blocks[kept]?.from ?? 0) : 0;

  for (let reach = firstReach; ; reach *= 8) {
    const to = bytes.indexOf(lineFeed, same + reach) + 1 || bytes.length;
    const part = readFileBlocks(bytes, from, to, before.stepsLeft);
    const meeting = findMeeting(before.blocks, part.blocks, same, growth);
    if (!meeting && to < bytes.length && part.isWhole) continue;
    const blocks = [
      ...before.blocks.slice(0, kept),
      ...part.blocks.slice(0, meeting?.index),
      ...(meeting ? before.blocks.slice(meeting.old).map((block) => moved(block, growth)) : []),
    ];
    return { ...part, blocks };
  }
}

/** The first block behind the change that begins where one began before: from there on, all is as it was. */
function findMeeting(
  before: readonly FileBlock[],
  part: readonly FileBlock[],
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

function moved(block: FileBlock, by: number): FileBlock {
  return { ...block, from: block.from + by };
}

/** How many bytes two files have in common at their start, and then at their end. */
function commonEnds(a: Uint8Array, b: Uint8Array): { readonly start: number; readonly end: number } {
  const most = Math.min(a.length, b.length);
  let start = 0;
  while (start < most && a[start] === b[start]) start++;
  let end = 0;
  while (end < most - start && a[a.length - 1 - end] === b[b.length - 1 - end]) end++;
  return { start, end };
}
