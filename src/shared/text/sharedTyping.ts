import { splitLinesKeepingBreaks } from './lineDiff';
import { atBestSeam, isInsideWord } from './seams';
import { singleSpanChange, type TextChange } from './textChanges';

/**
 * For a line in which two sides have inserted something at the same place: the insertion into mine that adds what only
 * they have typed. Null when the two have typed nothing in common.
 */
export function typedBeyond(line: string, mine: string, theirs: string): TextChange | null {
  if (mine === theirs || typedSince(theirs, mine)) return { from: 0, to: 0, insert: '' };
  return typedSince(mine, theirs) ?? linesApart(line, mine, theirs);
}

/** The one insertion that makes the later text. A word grows at its end: "possible" never became "impossible". */
function typedSince(earlier: string, later: string): TextChange | null {
  const change = singleSpanChange(earlier, later);
  if (!change || change.from !== change.to) return null;
  const { from, insert } = atBestSeam(earlier, change);
  return isInsideWord(later, from + insert.length) ? null : change;
}

/** Both have gone on from whole lines that both had. Less than a line proves nothing: many sentences begin alike. */
function linesApart(line: string, mine: string, theirs: string): TextChange | null {
  const [own, other] = [splitLinesKeepingBreaks(mine), splitLinesKeepingBreaks(theirs)];
  const before = takeShared(own, other, 0);
  const after = takeShared(own, other, -1);
  if (wordCount([...before, ...after].join(' ')) <= wordCount(line)) return null;
  const ownEnd = [...before, ...own].join('');
  return { from: ownEnd.length, to: ownEnd.length, insert: (ownEnd.endsWith('\n') ? '' : '\n') + other.join('') };
}

/** Takes the lines that both lists have at one end out of them. */
function takeShared(one: string[], other: string[], end: 0 | -1): string[] {
  const shared = [];
  while (one.length > 0 && one.at(end) === other.at(end)) {
    shared.push(...one.splice(end, 1));
    other.splice(end, 1);
  }
  return shared;
}

function wordCount(text: string): number {
  return text.match(/[\p{L}\p{N}]+/gu)?.length ?? 0;
}
