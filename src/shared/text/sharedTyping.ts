import { splitLinesKeepingBreaks } from './lineDiff';
import { atBestSeam, isInsideWord } from './seams';
import { singleSpanChange, type TextChange } from './textChanges';

/** What its line has before and behind a place. */
export interface Place {
  readonly lead: string;
  readonly trail: string;
}

/**
 * For two insertions at the same place: what only they have typed, and where in my insertion it belongs. Null when the two
 * have typed nothing in common.
 */
export function typedBeyond(place: Place, mine: string, theirs: string): TextChange | null {
  if (mine === theirs || hasGrown(place, theirs, mine)) return { from: 0, to: 0, insert: '' };
  return hasGrown(place, mine, theirs) ? singleSpanChange(mine, theirs) : linesApart(place, mine, theirs);
}

/** Whether one insertion makes the later typing. A word grows at its end: "possible" never became "impossible". */
function hasGrown({ lead, trail }: Place, earlier: string, later: string): boolean {
  const [before, after] = [lead + earlier + trail, lead + later + trail];
  const change = singleSpanChange(before, after);
  if (!change || change.from !== change.to) return false;
  const { from, insert } = atBestSeam(before, change);
  return !isInsideWord(after, from + insert.length);
}

/** Both have gone on from whole lines that both had. Less than a line proves nothing: many sentences begin alike. */
function linesApart({ lead, trail }: Place, mine: string, theirs: string): TextChange | null {
  const own = splitLinesKeepingBreaks(lead + mine + trail);
  const other = splitLinesKeepingBreaks(lead + theirs + trail);
  const before = sharedStart(own, other);
  const after = sharedStart(own.slice(before.length).reverse(), other.slice(before.length).reverse());
  if (wordCount([...before, ...after].join(' ')) <= wordCount(lead + trail)) return null;
  const head = Math.max(0, before.join('').length - lead.length);
  const tail = Math.max(0, after.join('').length - trail.length);
  if (head + tail > Math.min(mine.length, theirs.length)) return null;
  const from = mine.length - tail;
  const insert = theirs.slice(head, theirs.length - tail);
  const isInsideLine = from > head && insert !== '' && mine[from - 1] !== '\n';
  const lineBreak = own[0]?.endsWith('\r\n') ? '\r\n' : '\n';
  return { from, to: from, insert: isInsideLine ? lineBreak + insert : insert };
}

function sharedStart(one: readonly string[], other: readonly string[]): readonly string[] {
  const end = one.findIndex((line, index) => line !== other[index]);
  return end < 0 ? one : one.slice(0, end);
}

function wordCount(text: string): number {
  return text.match(/[\p{L}\p{N}]+/gu)?.length ?? 0;
}
