/** The frontmatter key of a column "note.…"; null for any other column. */
export function noteKeyOf(columnId: string): string | null {
  return columnId.startsWith('note.') ? columnId.slice('note.'.length) : null;
}

/** Columns whose cells always lead to their row's note. */
export const fileLinkColumns: ReadonlySet<string> = new Set(
  ['file', 'path', 'name', 'fullname', 'basename', 'link'].map((field) => `file.${field}`),
);
