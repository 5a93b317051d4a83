import type { InlineContext } from '@lezer/markdown';

interface Search {
  readonly from: number;
  /** The mark, or where the text that may hold it ends. */
  readonly to: number;
  readonly found: boolean;
}

const searches = new WeakMap<InlineContext, Map<string, Search>>();

/**
 * Position of the next closing mark, which never follows a blank, unless it may be `first` on its line; -1 when there is
 * none before `barrier`. The answer
 * is kept for the openers that follow, or else a long line full of them would be read once for each.
 */
export function findClosingMark(cx: InlineContext, mark: string, from: number, barrier: string, first = false): number {
  const kept = searches.get(cx) ?? new Map<string, Search>();
  let search = kept.get(mark);
  if (!search || from < search.from || from > search.to) {
    search = searchMark(cx, mark, from, barrier, first);
    searches.set(cx, kept.set(mark, search));
  }
  return search.found ? search.to : -1;
}

function searchMark(cx: InlineContext, mark: string, from: number, barrier: string, first: boolean): Search {
  const { text, offset } = cx;
  let at = from - offset;
  while (at < text.length && !text.startsWith(barrier, at)) {
    if (text.startsWith(mark, at) && (!/[ \t]/.test(text.charAt(at - 1)) || (first && isFirstOnLine(text, at)))) {
      return { from, to: at + offset, found: true };
    }
    at += 1;
  }
  return { from, to: at + offset, found: false };
}

function isFirstOnLine(text: string, at: number): boolean {
  let before = at - 1;
  while (text[before] === ' ' || text[before] === '\t') before -= 1;
  return text[before] === '\n';
}
