/** Texts made into titles and names of files. */

/** What no file system takes, and what would cut a link to the note short. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is taken out
const taskTitleForbidden = /[/\\:*?"<>|\u0000-\u001f[\]#^]/g;
const maxTaskTitleLength = 80;

function nameCharacters(text: string): string {
  return text
    .replace(taskTitleForbidden, ' ')
    .replace(/\s+/g, ' ')
    .replace(/^[. ]+|[. ]+$/g, '');
}

/** What people take for one character stays whole, such as a family or a flag. */
function cutName(name: string): string {
  return name.slice(0, new Intl.Segmenter().segment(name).containing(maxTaskTitleLength)?.index);
}

/** What was typed as the name of a new file, without what no disk takes. */
export function fileNameFromText(text: string, fallback = 'Untitled'): string {
  return cutName(nameCharacters(text)).trim() || fallback;
}

/** A text as the name of a task's note, without extension. Never empty; a long one ends with a whole word. */
export function taskTitleFromText(text: string): string {
  const title = nameCharacters(text);
  if (title.length <= maxTaskTitleLength) return title || 'Task';
  const cut = cutName(title);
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

const stemMarker = /^\s*(?:#{1,6}\s+|[-*+]\s+(?:\[.\](?:\s+|$))?|>\s*|\d+[.)]\s+)?/;

/** The first line of a card that says something, as the name of a file without its extension. */
export function fileStemFromText(text: string, fallback: string): string {
  const lines = text.split('\n').map((line) => line.replace(stemMarker, '').trim());
  return cutName(nameCharacters(lines.find((line) => line !== '') ?? '')).trim() || fallback;
}

/** As much of a name as fits into so many bytes of UTF-8, which is what disks count. No character is cut in two. */
export function cutToBytes(name: string, bytes: number): string {
  return name.slice(0, new TextEncoder().encodeInto(name, new Uint8Array(bytes)).read);
}
