import { baseName } from '../pathParts';
import { linkParts } from './linkText';

const prefix = /^[ \t>]*(?:[-*+]|\d+[.)])[ \t]+\[[ xX/\-!?]\][ \t]*/;

/** What a task line has before its text: "> - [ ] ". Null for any other line. */
export function taskPrefix(line: string): string | null {
  return prefix.exec(line)?.[0] ?? null;
}

/** The inside of a note link that is all of a task line's text: "Tasks/Plan|the plan". */
export function taskLinkTarget(line: string): string | null {
  const marks = taskPrefix(line);
  const text = marks === null ? '' : line.slice(marks.length).trim();
  return /^\[\[([^[\]]+)\]\]$/.exec(text)?.[1]?.trim() ?? null;
}

const lineMarks = /^[ \t>]*(?:(?:[-*+]|\d+[.)])[ \t]+)?(?:\[[ xX/\-!?]\](?!\])[ \t]*)?/;

/** A line as people read it: without its marks in front, and with the names of its links in their place. */
export function lineText(line: string): string {
  return line
    .replace(lineMarks, '')
    .replace(/!?\[\[([^[\]]*)\]\]/g, (_link, inner: string) => linkName(inner))
    .trim()
    .replace(/^#{1,6}[ \t]+/, '');
}

const inlineMarks = /\*\*|\B[*_](?=\S)|(?<=\S)[*_]\B|==|~~|`/g;

/** A line's words alone: the marks within it are left out as well, and the addresses of its links. */
export function plainLineText(line: string): string {
  return lineText(line)
    .replace(/!?\[([^[\]]*)\]\([^()\s]*\)/g, '$1')
    .replace(inlineMarks, '');
}

function linkName(inner: string): string {
  const { file, label } = linkParts(inner);
  return label?.trim() || baseName(file).trim();
}
