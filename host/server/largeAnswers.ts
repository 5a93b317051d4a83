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
 * The large answers that a page was given, such as the list of all files. A browser takes some 30 ms for each megabyte,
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
    const start = sameStart(before, answer);
    const end = sameEnd(before, answer, start);
    return { number, start, end, text: answer.slice(start, answer.length - end) };
  }
}

/** How many characters two texts have in common at the start. A pair that makes one sign is not taken apart. */
function sameStart(a: string, b: string): number {
  const same = sameSteps(Math.min(a.length, b.length), (from, to) => a.slice(from, to) === b.slice(from, to));
  return isHalf(b, same - 1, 0xd800) ? same - 1 : same;
}

/** The same at the end, without the first `taken` characters. */
function sameEnd(a: string, b: string, taken: number): number {
  const same = sameSteps(
    Math.min(a.length, b.length) - taken,
    (from, to) => a.slice(a.length - to, a.length - from) === b.slice(b.length - to, b.length - from),
  );
  return isHalf(b, b.length - same, 0xdc00) ? same - 1 : same;
}

/** Counts in ever smaller steps: a long piece is compared as fast as a few single characters. */
function sameSteps(most: number, isSame: (from: number, to: number) => boolean): number {
  let same = 0;
  for (let step = 2 ** 22; step >= 1; step /= 2) {
    while (same + step <= most && isSame(same, same + step)) same += step;
  }
  return same;
}

function isHalf(text: string, at: number, kind: 0xd800 | 0xdc00): boolean {
  return (text.charCodeAt(at) & 0xfc00) === kind;
}
