const noteExtension = /\.(?:md|markdown|html?|table|base|canvas|[ct]sv|xls[xmb]?|ods)$/i;

/** A path or name as people read it: without the extension of anything that is text, a table or a board. */
export function stripNoteExtension(path: string): string {
  return path.replace(noteExtension, '');
}
