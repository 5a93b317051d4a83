import { formatClock } from '../../shared/dates/clockTexts';
import { lineBreakIn } from '../../shared/text/frontmatterText';
import { seekLink } from '../meetingIndex/seekLinks';
import { appendToSection, findSection } from './sections';

const heading = 'My notes';

/** Adds a line to the person's own section, with a link behind it that plays the meeting from `seconds` on. */
export function addToMyNotes(text: string, line: string, seconds: number): string {
  return appendToSection(
    text,
    heading,
    `${line.replace(/[\r\n]+/g, ' ')} [${formatClock(seconds)}](${seekLink(seconds)})`,
  );
}

/** Adds a moment to the person's own section. One that is made for it has one blank line before it and none behind. */
export function quoteMoment(text: string, { t, title }: { readonly t: number; readonly title: string }): string {
  const line = `> ★ ${title || 'Moment'}`;
  if (findSection(text, heading)) return addToMyNotes(text, line, t);
  const lineBreak = lineBreakIn(text);
  return addToMyNotes(text.trimEnd() + lineBreak, line, t).trimEnd() + lineBreak;
}

/** An empty line under "My notes" to write in, as far as there is one; else the end of the text. */
export function startOfMyNotes(text: string): number {
  const section = findSection(text, 'My notes');
  if (!section) return text.length;
  const [blank = ''] = /^\n{0,2}/.exec(text.slice(section.bodyStart, section.end)) ?? [];
  return section.bodyStart + Math.max(0, blank.length - 1);
}
