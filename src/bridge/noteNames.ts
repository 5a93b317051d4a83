import { baseName } from '../shared/pathParts';
import { linkTarget } from '../shared/text/linkText';

const noteExtension = /\.(?:md|markdown|html?|table|base|canvas|[ct]sv|xls[xmb]?|ods)$/i;

/** A path or name as people read it: without the extension of anything that is text, a table or a board. */
export function stripNoteExtension(path: string): string {
  return path.replace(noteExtension, '');
}

/** The last segment of a path, without ".md". */
export function noteNameOf(target: string): string {
  return baseName(target).replace(/\.md$/i, '');
}

/** What a link is called: "[[Garden/Plan.md#Goals|the plan]]" gives "Plan". */
export function linkDisplayName(link: string): string {
  return noteNameOf(linkTarget(link));
}
