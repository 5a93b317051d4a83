import { nestedMarkLimit } from '../../../src/shared/fileLimits';

const nestable = /[*_]+|~~|!\[/g;
/** Each of these is held against all that stands before it. */
const lookingBack = /[*_]+|~~|\]|:\/\/|www\.|@/g;
/** The end of these is looked for through the whole text. */
const lookingAhead = /<[!?]|\]\([^()\s]*\s+["'(]/g;

/** The steps that Lezer may take over a text at worst, besides reading it once. */
export function paragraphCost(text: string): number {
  if (text.length < 1000) return 0;
  const count = (pattern: RegExp) => text.match(pattern)?.length ?? 0;
  if (count(nestable) > nestedMarkLimit) return Number.POSITIVE_INFINITY;
  // Code ends with as many "`" as it began with.
  const endsOfCode = new Set(text.match(/`+/g)).size;
  return count(lookingBack) ** 2 + (count(lookingAhead) + endsOfCode) * text.length;
}
