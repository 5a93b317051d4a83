import type { SearchQuery } from '@codemirror/search';
import type { EditorState, SelectionRange, Text } from '@codemirror/state';

/** Matches are counted up to here; a text with more shows "1000+". */
const maxCountedMatches = 1000;

interface Match {
  readonly from: number;
  readonly to: number;
}

interface MatchCount {
  readonly total: number;
  /** There are more than `total`. */
  readonly capped: boolean;
  /** Which of the counted matches is the one selected; the first is 1. */
  readonly current: number | null;
}

/** Counts the matches of a search in the order of the text. */
function countFindMatches(
  cursor: Iterator<Match>,
  selection: SelectionRange,
  cap: number = maxCountedMatches,
): MatchCount {
  let total = 0;
  let current: number | null = null;
  for (let step = cursor.next(); !step.done; step = cursor.next()) {
    if (total === cap) return { total, capped: true, current };
    total++;
    if (step.value.from === selection.from && step.value.to === selection.to) current = total;
  }
  return { total, capped: false, current };
}

const stretchLength = 4000;

/**
 * The parts of a text that can hold a match. The search goes through a text letter by letter, which takes half a second
 * for one of 5 MB: too long for every letter that is typed into the search field.
 */
function* promisingStretches(doc: Text, query: SearchQuery): Generator<Match> {
  if (query.regexp || /[\\\n]/.test(query.search)) {
    yield { from: 0, to: doc.length };
    return;
  }
  const letters = query.search.normalize('NFKD').replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&');
  const pattern = new RegExp(letters, query.caseSensitive ? 'u' : 'iu');
  for (let from = 0; from <= doc.length; ) {
    const { to } = doc.lineAt(Math.min(doc.length, from + stretchLength));
    if (pattern.test(doc.sliceString(from, to).normalize('NFKD'))) yield { from, to };
    from = to + 1;
  }
}

function firstMatches(state: EditorState, query: SearchQuery, limit: number): Match[] {
  const found: Match[] = [];
  for (const { from, to } of promisingStretches(state.doc, query)) {
    const cursor = query.getCursor(state, from, to);
    for (let step = cursor.next(); !step.done && found.length < limit; step = cursor.next()) found.push(step.value);
    if (found.length === limit) break;
  }
  return found;
}

const counted = new WeakMap<Text, { readonly query: SearchQuery; readonly matches: readonly Match[] }>();

/** As many matches as counting needs. Moving the selection about does not search the text again. */
function matchesToCount(state: EditorState, query: SearchQuery): readonly Match[] {
  const known = counted.get(state.doc);
  if (known?.query.eq(query)) return known.matches;
  const matches = firstMatches(state, query, maxCountedMatches + 1);
  counted.set(state.doc, { query, matches });
  return matches;
}

/** What the find panel says of a search: "3 of 12", "1 result", "No results". */
export function findMatchLabel(state: EditorState, query: SearchQuery): string {
  if (!query.search) return '';
  if (!query.valid) return 'Invalid pattern';
  const { total, capped, current } = countFindMatches(matchesToCount(state, query).values(), state.selection.main);
  if (total === 0) return 'No results';
  const shown = capped ? `${total}+` : `${total}`;
  if (current !== null) return `${current} of ${shown}`;
  return shown === '1' ? '1 result' : `${shown} results`;
}
