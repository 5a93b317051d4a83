/** The longest text that is tried. */
const longestText = 100;
/** In how many ways the parts of a pattern may share out a text between them: an engine tries all before it gives up. */
const mostWays = 2_000_000;

/**
 * The test of a regular expression that stands in somebody's settings. Null for one that is none, and for one that could
 * keep the page busy for ever, as "^(a+)+$" does. Longer texts than any date never fit.
 */
export function safePattern(source: string): ((text: string) => boolean) | null {
  try {
    const expression = new RegExp(source);
    return isQuick(source) ? (text) => text.length <= longestText && expression.test(text) : null;
  } catch {
    return null;
  }
}

/** Nothing that leaves a choice may be repeated, and all choices together may not be too many. */
function isQuick(source: string): boolean {
  const letter = /\\.|\[(?:\\.|[^\]\\])*\]/gs;
  const groupMark = /\(\?(?:<?[=!]|:|<\w+>)/g;
  let rest = source.replace(letter, 'x').replace(groupMark, '(');
  const ways = Array.from(rest.matchAll(/[?|]|[*+]|\{\d+,(\d*)\}/g), ([choice, most]) =>
    /[?|]/.test(choice) ? 2 : Number(most || longestText) + 1,
  );
  if (ways.reduce((all, more) => all * more, 1) > mostWays) return false;
  for (;;) {
    // From the innermost group outwards.
    const [group = '', inside = '', repeated] = /\(([^()]*)\)([*+{]?)/.exec(rest) ?? [];
    if (!group) return true;
    const hasChoice = /[?|*+,]/.test(inside);
    if (hasChoice && repeated) return false;
    rest = rest.replace(group, () => (hasChoice ? 'x?' : `x${repeated}`));
  }
}
