import { linkTarget } from '../shared/text/linkText';
import { baseName, splitExtension } from './paths';

const noteExtension = /\.(?:md|markdown|html?|table|base|canvas|[ct]sv|xls[xmb]?|ods)$/i;

/** A path or name as people read it: without the extension of anything that is text, a table or a board. */
export function stripNoteExtension(path: string): string {
  return path.replace(noteExtension, '');
}

/** What a link is called: "[[Garden/Plan.md#Goals|the plan]]" gives "Plan". */
export function linkDisplayName(link: string): string {
  return baseName(linkTarget(link)).replace(/\.md$/i, '');
}

/** A file's name without folder and extension, whatever that is. */
export function fileStem(path: string): string {
  return splitExtension(baseName(path)).stem;
}
