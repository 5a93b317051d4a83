/** The kind of diagram that a source describes, such as "flowchart", "sequence" or "gantt". */
export function kindOfDiagram(source: string): string {
  const [first = ''] = bodyOf(source).split(/[^\p{L}\d]/u, 1);
  const kind = first
    .replace(/Diagram$/, '')
    .replace(/(?<=[a-z])(?=[A-Z])/g, '-')
    .toLowerCase();
  return kind === 'graph' ? 'flowchart' : kind || 'diagram';
}

/** What a screen reader says in place of the drawing. */
export function diagramTitle(source: string): string {
  const kind = kindOfDiagram(source).replaceAll('-', ' ');
  const title = /^[^\S\n]*(?:accTitle[^\S\n]*:|title:?(?=\s))[^\S\n]*(\S.*)$/m.exec(source)?.[1];
  return title ? `${title.trim()} (${kind})` : `Diagram: ${kind}`;
}

/** Without the settings and remarks that may stand above the diagram. */
function bodyOf(source: string): string {
  return source
    .trimStart()
    .replace(/^---\s*\n[\s\S]*?\n---\s*(?:\n|$)/, '')
    .replace(/^(?:\s*%%[^\n]*(?:\n|$))+/, '')
    .trimStart();
}
