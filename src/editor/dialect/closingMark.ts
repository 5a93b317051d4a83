import type { InlineContext } from '@lezer/markdown';

interface Search {
  readonly from: number;
  /** The mark, or where the text that may hold it ends. */
  readonly to: number;
  readonly found: boolean;
}

const searches = new WeakMap<InlineContext, Map<string, Search>>();

/** Where on its line a closing mark may follow a blank. */
export type AfterBlank = 'nowhere' | 'first' | 'first or last';

/**
 * Position of the next closing mark; -1 when there is none before `barrier`. The answer is kept for the openers that
 * follow, or else a long line full of them would be read once for each.
 */
export function findClosingMark(
  cx: InlineContext,
  mark: string,
  from: number,
  barrier: string,
  afterBlank: AfterBlank = 'nowhere',
): number {
  const kept = searches.get(cx) ?? new Map<string, Search>();
  const key = `${mark} ${afterBlank}`;
  let search = kept.get(key);
  if (!search || from < search.from || from > search.to) {
    search = searchMark(cx, mark, from, barrier, afterBlank);
    searches.set(cx, kept.set(key, search));
  }
  return search.found ? search.to : -1;
}

function searchMark(cx: InlineContext, mark: string, from: number, barrier: string, afterBlank: AfterBlank): Search {
  const { text, offset } = cx;
  const isAllowed = (place: number) =>
    (afterBlank !== 'nowhere' && isFirstOnLine(text, place)) ||
    (afterBlank === 'first or last' && /^[ \t\r]*(?:\n|$)/.test(text.slice(place + mark.length, place + 80)));
  let at = from - offset;
  while (at < text.length && !text.startsWith(barrier, at)) {
    if (text.startsWith(mark, at) && (!/[ \t]/.test(text.charAt(at - 1)) || isAllowed(at))) {
      return { from, to: at + offset, found: true };
    }
    at += 1;
  }
  return { from, to: at + offset, found: false };
}

export function isFirstOnLine(text: string, at: number): boolean {
  let before = at - 1;
  while (text[before] === ' ' || text[before] === '\t') before -= 1;
  return before < 0 || text[before] === '\n';
}
