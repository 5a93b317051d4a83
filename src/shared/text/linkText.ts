import { dirName, pathFromFolder } from '../pathParts';
import { withFallback } from '../withFallback';

/** What a wikilink says between its brackets, as it is written: "Plan#Goals|the plan". */
export interface LinkParts {
  /** All that stands before the first "|": the file and the anchor. */
  readonly target: string;
  readonly file: string;
  /** Behind the first "#"; null without one. */
  readonly anchor: string | null;
  /** Behind the first "|"; null without one. */
  readonly label: string | null;
}

/** Takes apart what stands between the brackets of a link. */
export function linkParts(inner: string): LinkParts {
  const [target = '', ...label] = inner.split('|');
  const [file = '', ...anchor] = target.split('#');
  return {
    target,
    file,
    anchor: anchor.length > 0 ? anchor.join('#') : null,
    label: label.length > 0 ? label.join('|') : null,
  };
}

/** The note that a link property names: "[[Plan#Goals|the plan]]" and "Plan | the plan" both give "Plan". */
export function linkTarget(text: string): string {
  return linkParts(insideOfLink(text) ?? text).file.trim();
}

/** What stands between the brackets of a text that is one link. */
function insideOfLink(text: string): string | undefined {
  return /^\s*\[\[([^\]]*)\]\]\s*$/.exec(text)?.[1];
}

/**
 * What a link of a note is looked up by. Unlike `linkTarget`, which reads values of properties, it takes the brackets
 * off one end too: what stands in a note is a link, finished or not.
 */
export function linkKey(text: string): string {
  return linkParts(withoutBrackets(text)).file.trim();
}

/** A link as it is shown, such as a task's project or group: its target without brackets. */
export const cleanLinkText = linkKey;

/** The file that a link or an embed names: "![[images/sky.png|wide]]" gives "images/sky.png". A "#" stays. */
export function wikilinkTargetOf(text: string): string {
  return linkParts(withoutBrackets(text.trim().replace(/^!(?=\[\[)/, ''))).target.trim();
}

/** The place in its target that a link names: "card" of "[[Plan.canvas#card|the plan]]", or "". */
export function linkAnchor(text: string): string {
  return linkParts(withoutBrackets(text)).anchor?.trim() ?? '';
}

/** A link target without the place that it names in the file: "Soil#Clay" gives "Soil". */
export function stripFragment(target: string): string {
  return splitAnchor(target).target.trim();
}

/** "Soil#Clay" as the file and the place in it. A lone "#" names no place. */
export function splitAnchor(text: string): { readonly target: string; readonly anchor: string | null } {
  const hash = text.indexOf('#');
  if (hash < 0) return { target: text, anchor: null };
  return { target: text.slice(0, hash), anchor: text.slice(hash + 1) || null };
}

/** An address with its "%20" and the like read. Text with a stray "%" is as it is. */
export function decodeLinkPath(address: string): string {
  return withFallback(() => decodeURIComponent(address), address);
}

/**
 * The link text that an address stands for: "My%20notes/a.md#b" gives "My notes/a.md#b". Signs that would end a name there
 * stay encoded: `pathInLink` reads them.
 */
export function decodedLink(address: string): string {
  const { target, anchor } = splitAnchor(address);
  const name = decodeLinkPath(target).replace(/[#|]/g, encodeURIComponent);
  return anchor === null ? name : `${name}#${decodeLinkPath(anchor)}`;
}

/** The link text that the address of a Markdown link stands for, which counts from its note's folder: "./a.md" for "a.md". */
export function linkOfAddress(address: string): string {
  const link = decodedLink(address);
  return isRelativeLink(link) || /^(?:#|$)/.test(link) ? link : `./${link}`;
}

/** Whether a link says itself from where it counts: from its note's folder or, with "/" in front, from the vault's root. */
export function isRelativeLink(text: string): boolean {
  return /^\.{0,2}\//.test(text);
}

/** A path as it is, from what `decodedLink` made of it. */
export function pathInLink(name: string): string {
  return name.replace(/%(?:23|7c)/gi, decodeURIComponent);
}

/** The file that a link in the note `from` would lead to if it were there: "[[Projects/Plan#Goals]]" gives "Projects/Plan.md". */
export function linkTargetPath(text: string, from = ''): string {
  const name = pathInLink(linkKey(text));
  const path = isRelativeLink(name) ? (pathFromFolder(dirName(from), name) ?? name) : name;
  return /\.(?:md|html|table)$/.test(path) ? path : `${path}.md`;
}

function withoutBrackets(text: string): string {
  return text.trim().replace(/^\[\[/, '').replace(/\]\]$/, '');
}

/** What a property of a meeting names: the target when all of it is one wikilink, else the text. Null when empty. */
export function meetingLinkValue(text: string | null): string | null {
  if (text === null) return null;
  return (linkParts(insideOfLink(text) ?? '').file || text).trim() || null;
}

const wikilink = /\[\[([^[\]\n]+)\]\]/g;

/** What the wikilinks in a text lead to: all that stands before their "|". For texts that are no Markdown. */
export function wikilinksIn(text: string): string[] {
  return Array.from(text.matchAll(wikilink), ([, inner = '']) => linkParts(inner).target).filter(Boolean);
}

/** The text with other targets in its wikilinks. */
export function withTargets(text: string, changed: (target: string) => string): string {
  return text.replace(wikilink, (_, inner: string) => {
    const { target } = linkParts(inner);
    return `[[${changed(target)}${inner.slice(target.length)}]]`;
  });
}
