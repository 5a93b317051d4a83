const wikilink = /\[\[([^[\]\n]+)\]\]/g;

/** What the wikilinks in a text lead to: all that stands before their "|". For texts that are no Markdown. */
export function wikilinksIn(text: string): string[] {
  return Array.from(text.matchAll(wikilink), ([, inner = '']) => splitTarget(inner)[0]).filter(
    (target) => target !== '',
  );
}

/** The text with other targets in its wikilinks. */
export function withTargets(text: string, changed: (target: string) => string): string {
  return text.replace(wikilink, (_, inner: string) => {
    const [target, rest] = splitTarget(inner);
    return `[[${changed(target)}${rest}]]`;
  });
}

/** The file that a target names, without heading or block: "Soil notes#Clay" leads to "Soil notes". */
export function linkName(target: string): string {
  return (target.split('#', 1)[0] ?? '').trim();
}

function splitTarget(inner: string): [target: string, rest: string] {
  const bar = inner.indexOf('|');
  return bar < 0 ? [inner, ''] : [inner.slice(0, bar), inner.slice(bar)];
}
