/** An open box behind "-" or "*"; the group is the item's text. */
const actionItemPattern = /^\s*[-*] \[ \] (.+)\r?$/;

const seekLinkPattern = /\[[^\]]*\]\(orvu:\/\/voice\/[^)]*\)/g;

/** The title of the task that a line would become. Null for any line but an open item that links to no note yet. */
export function parseActionItem(line: string): string | null {
  const text = actionItemPattern.exec(line)?.[1];
  if (text === undefined || text.includes('[[')) return null;
  return text.replace(seekLinkPattern, '').trim().replace(/→$/, '').trim() || null;
}
