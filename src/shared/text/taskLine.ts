const prefix = /^[ \t>]*(?:[-*+]|\d+[.)])[ \t]+\[[ xX/\-!?]\][ \t]*/;

/** What a task line has before its text: "> - [ ] ". Null for any other line. */
export function taskPrefix(line: string): string | null {
  return prefix.exec(line)?.[0] ?? null;
}

/** The inside of a note link that is all of a task line's text: "Tasks/Plan|the plan". */
export function taskLinkTarget(line: string): string | null {
  const marks = taskPrefix(line);
  const text = marks === null ? '' : line.slice(marks.length).trim();
  return text.length > 4 && text.startsWith('[[') && text.endsWith(']]') ? text.slice(2, -2).trim() : null;
}
