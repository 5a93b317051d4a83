import { opensFrontmatter } from '../../shared/text/frontmatterBounds';
import { endsYamlDocument, lineBreakIn } from '../../shared/text/frontmatterText';

/** A "## " heading with all that stands under it, up to the next one. */
export interface NoteSection {
  readonly heading: string;
  readonly start: number;
  /** Behind the heading's line break. */
  readonly bodyStart: number;
  readonly end: number;
}

export interface NoteSections {
  /** What stands before the first section, the properties included. */
  readonly head: string;
  readonly sections: readonly NoteSection[];
}

const fenceLinePattern = /^\s*(?:```|~~~)/;

/** Headings in the properties and in fenced code open no section. */
export function splitSections(text: string): NoteSections {
  const found: Omit<NoteSection, 'end'>[] = [];
  let inFrontmatter = false;
  let inFence = false;
  let start = 0;
  for (const line of text.split('\n')) {
    const next = Math.min(start + line.length + 1, text.length);
    if (start === 0 && opensFrontmatter(line)) inFrontmatter = true;
    else if (inFrontmatter) inFrontmatter = !endsYamlDocument(line);
    else if (fenceLinePattern.test(line)) inFence = !inFence;
    else if (!inFence && /^## (?!#)/.test(line)) found.push({ heading: line.slice(3).trim(), start, bodyStart: next });
    start = next;
  }
  return {
    head: text.slice(0, found[0]?.start),
    sections: found.map((section, index) => ({ ...section, end: found[index + 1]?.start ?? text.length })),
  };
}

/** The first section with exactly this heading. */
export function findSection(text: string, heading: string): NoteSection | undefined {
  return splitSections(text).sections.find((section) => section.heading === heading);
}

/** What stands under that heading; null when there is none. */
export function sectionBody(text: string, heading: string): string | null {
  const section = findSection(text, heading);
  return section ? text.slice(section.bodyStart, section.end) : null;
}

/** A body as it is written: with a blank line before and behind it. */
function normaliseSectionBody(body: string, lineBreak = '\n'): string {
  const trimmed = body.trimEnd();
  return trimmed === '' ? lineBreak : lineBreak + trimmed + lineBreak + lineBreak;
}

/** Gives a section another body and leaves all else as it is. A missing section is added at the end. */
export function replaceSection(text: string, heading: string, body: string): string {
  const lineBreak = lineBreakIn(text);
  const written = normaliseSectionBody(body, lineBreak);
  const section = findSection(text, heading);
  if (section) return text.slice(0, section.bodyStart) + written + text.slice(section.end);
  const missingBreaks = text === '' || /\n\r?\n$/.test(text) ? 0 : text.endsWith('\n') ? 1 : 2;
  return `${text}${lineBreak.repeat(missingBreaks)}## ${heading}${lineBreak}${written}`;
}

/** Puts a line right under the last one of a section. */
export function appendToSection(text: string, heading: string, line: string): string {
  const section = findSection(text, heading);
  const body = section ? text.slice(section.bodyStart, section.end).trimEnd() : '';
  if (!section || body === '') return replaceSection(text, heading, line);
  return (
    text.slice(0, section.bodyStart) + body + normaliseSectionBody(line, lineBreakIn(text)) + text.slice(section.end)
  );
}
