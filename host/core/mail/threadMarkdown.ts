/*
 * Writes a conversation as a Markdown note: a title, a link back to the mail, then one section for
 * each message in stored order. Text taken from the messages is escaped on its way in, so that it
 * can't act as markup of the note. Files that were saved are linked through the given paths,
 * others are only named.
 */
import type { MailAddress } from '../../../src/bridge/records/mail';
import { nameWithinLimit } from '../files/freeName';
import type { StoredMessage, StoredThread } from './storedMail';

/**
 * Keyed by message key and part id, as in "m1/2" for the second part of message "m1".
 */
type SavedPaths = Readonly<Record<string, string>>;

/** A stranger's words stay words: they make no link, picture, tag, HTML or fenced block. */
function plain(text: string): string {
  // "#work" becomes "\#work", while a # before a space or at the end stays as it is. Backslashes
  // are escaped too, or one in the text could cancel the one added here.
  return text.replace(/[\\[\]<`~$]|#(?=\S)/g, '\\$&');
}

/**
 * Line breaks are folded into spaces first, as one would end the heading or list item early.
 */
function plainLine(text: string): string {
  return plain(text.replace(/\s+/g, ' ').trim());
}

/** Without angle brackets, whose backslash would show in the editor. */
function personText({ name, addr }: MailAddress): string {
  return name ? `${name} (${addr})` : addr;
}

/**
 * The offset is UTC minus local time, in minutes. At UTC+2 it is -120, so 10:00 UTC is moved to
 * 12:00 before toISOString prints it.
 */
function localTime(time: number): string {
  const local = new Date(time - new Date(time).getTimezoneOffset() * 60_000);
  return local.toISOString().slice(0, 16).replace('T', ' ');
}

function fileLine(filename: string, path: string | undefined): string {
  if (path === undefined) return `- ${plainLine(filename)}`;
  const address = path.split('/').map(encodeURIComponent).join('/');
  // These characters have a meaning inside a wiki link, so such paths get an ordinary link:
  // "Mail/a#1.pdf" becomes "/Mail/a%231.pdf".
  return /[[\]|#^]/.test(path) ? `- [${plainLine(filename)}](</${address}>)` : `- [[${path}]]`;
}

function messageSection({ key, from, to, cc, date, text, parts, bodyState }: StoredMessage, paths: SavedPaths): string {
  const people = Object.entries({ To: to, Cc: cc })
    .filter(([, list]) => list.length > 0)
    .map(([field, list]) => `${field}: ${plainLine(list.map(personText).join(', '))}`);
  // The index counts inline parts as well, though they give no line; filtering them out first
  // would shift the ids.
  const files = parts.flatMap((part, index) =>
    part.inline ? [] : fileLine(part.filename, paths[`${key}/${index + 1}`]),
  );
  return [
    `## ${plainLine(from ? personText(from) : 'Unknown sender')} · ${localTime(date)}`,
    people.join('\n'),
    bodyState === 'ready' ? plain(text.trim()) : '*The text of this message was not downloaded.*',
    files.join('\n'),
  ]
    .filter((block) => block !== '')
    .join('\n\n');
}

/** A conversation as a note, and a name for its file. */
export function threadMarkdown(
  { key, subject, messages }: StoredThread,
  paths: SavedPaths,
): { stem: string; text: string } {
  // A run of unfit characters becomes one space: "Re: Q1/Q2?" ends up as "Re Q1 Q2".
  const name = subject.replace(/[\p{Cc}\s/\\:*?"<>|#^[\]]+/gu, ' ');
  // Spreading cuts between code points, so no surrogate pair is split. Dots and spaces are trimmed
  // last because a cut can leave them at the end.
  const stem = nameWithinLimit([...name].slice(0, 120).join(''), '', 16).replace(/^[. ]+|[. ]+$/g, '') || 'Email';
  const blocks = [
    `# ${plainLine(subject) || 'Email'}`,
    `[Open in mail](orvu://mail/t/${key})`,
    ...messages.map((message) => messageSection(message, paths)),
  ];
  return { stem, text: `${blocks.join('\n\n')}\n` };
}
