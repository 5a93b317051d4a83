import { commonPrefixLength, commonSuffixLength } from './commonAffixes';

/** Shorter answers aren't worth the trouble. */
const shortest = 100_000;
/** Pages ask for few things as large as that. */
const keptAnswers = 4;

/** An answer that repeats the start and the end of an earlier one. `text` is what stands in between. */
export interface LargeAnswer {
  readonly number: number;
  readonly start: number;
  readonly end: number;
  readonly text: string;
}

/**
 * The large answers that a page was given, such as the list of all files. Chromium takes some 30 ms for each megabyte,
 * and the page stands still for as long. So a page that names an earlier answer gets only what is different by now.
 */
export class LargeAnswers {
  private readonly sent = new Map<number, string>();
  /** Pages outlive a server: an answer of the next one must not pass for one that they have from this one. */
  private last = Date.now();

  /** Null for an answer that is sent as it is. `known` is the number of the answer that the page has. */
  shorten(answer: string, known = 0): LargeAnswer | null {
    if (answer.length < shortest) return null;
    const before = this.sent.get(known) ?? '';
    const number = ++this.last;
    this.sent.set(number, answer);
    this.sent.delete(number - keptAnswers);
    const start = commonPrefixLength(before, answer);
    const end = commonSuffixLength(before, answer, start);
    return { number, start, end, text: answer.slice(start, answer.length - end) };
  }
}
