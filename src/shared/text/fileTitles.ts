/** Texts made into titles and names of files. */

/** What no file system takes, and what would cut a link to the note short. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is taken out
const taskTitleForbidden = /[/\\:*?"<>|\u0000-\u001f[\]#^]/g;
const maxTaskTitleLength = 80;

/** A text as the name of a task's note, without extension. Never empty; a long one ends with a whole word. */
export function taskTitleFromText(text: string): string {
  const title = text
    .replace(taskTitleForbidden, ' ')
    .replace(/\s+/g, ' ')
    .replace(/^[. ]+|[. ]+$/g, '');
  if (title.length <= maxTaskTitleLength) return title || 'Task';
  // Half of a surrogate pair can't be part of a name.
  const cut = title.slice(0, maxTaskTitleLength).replace(/[\ud800-\udbff]$/, '');
  const blank = cut.lastIndexOf(' ');
  return (blank > maxTaskTitleLength / 2 ? cut.slice(0, blank) : cut).trim();
}

const lineMarker = /^\s*(?:#{1,6}\s|[-*+]\s|>|\d+[.)]\s)?/;

/** The first line that says something, without its mark of a heading, list or quote. "" when there is none. */
export function firstPlainLine(text: string): string {
  for (const line of text.split('\n')) {
    const plain = line.replace(lineMarker, '').trim();
    if (plain) return plain;
  }
  return '';
}
