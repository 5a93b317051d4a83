/** How many characters two texts have in common at the start. A surrogate pair is not split. */
export function commonPrefixLength(a: string, b: string): number {
  const same = sameSteps(Math.min(a.length, b.length), (from, to) => a.slice(from, to) === b.slice(from, to));
  return isSurrogate(b, same - 1, 0xd800) ? same - 1 : same;
}

/**
 * How many characters two texts have in common at the end, without the first `taken`. A surrogate pair is not split.
 */
export function commonSuffixLength(a: string, b: string, taken: number): number {
  const same = sameSteps(
    Math.min(a.length, b.length) - taken,
    (from, to) => a.slice(a.length - to, a.length - from) === b.slice(b.length - to, b.length - from),
  );
  return isSurrogate(b, b.length - same, 0xdc00) ? same - 1 : same;
}

/** Counts in ever smaller steps: a long piece is compared as fast as a few single characters. */
function sameSteps(most: number, isSame: (from: number, to: number) => boolean): number {
  let same = 0;
  for (let step = 2 ** 22; step >= 1; step /= 2) {
    while (same + step <= most && isSame(same, same + step)) same += step;
  }
  return same;
}

function isSurrogate(text: string, at: number, kind: 0xd800 | 0xdc00): boolean {
  return (text.charCodeAt(at) & 0xfc00) === kind;
}
