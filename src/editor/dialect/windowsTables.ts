import { type MarkdownConfig, Table } from '@lezer/markdown';

const lezerTable = Table.parseBlock?.[0];

/**
 * Lezer's tables, also in Windows files. Their lines keep a "\r" in the editor: @lezer/markdown 1.8.3 counts it as one
 * more cell behind the last bar of a row, and takes the row of dashes for words. Remove once markdownDialect.test.ts
 * passes without it.
 */
export const OrvuWindowsTable: MarkdownConfig = {
  parseBlock: [
    {
      name: 'Table',
      leaf(context, firstLine) {
        const parser = lezerTable?.leaf?.(context, firstLine) ?? null;
        if (!parser) return null;
        const nextLine = parser.nextLine.bind(parser);
        let isHead = true;
        parser.nextLine = (cx, line, leaf) => {
          const { text } = line;
          const { content } = leaf;
          line.text = withoutReturn(text);
          // Only the head is read from here. A look at the content copies all of it, which takes minutes in long tables.
          if (isHead) leaf.content = withoutReturn(content);
          isHead = false;
          const isEnd = nextLine(cx, line, leaf);
          line.text = text;
          leaf.content = content;
          return isEnd;
        };
        return parser;
      },
      /** Whether a table begins right below a paragraph. */
      endLeaf(cx, line, leaf) {
        if (!line.text.endsWith('\r')) return false;
        const head = line.text.slice(line.basePos);
        const dashes = cx.peekLine().slice(line.basePos);
        const isTable =
          head.includes('|') && /^[\s:|]*-[\s:|-]*$/.test(dashes) && columnsOf(head) === columnsOf(dashes);
        return isTable && !/^[^\n]*\|/.test(leaf.content);
      },
    },
  ],
};

function withoutReturn(text: string): string {
  return text.endsWith('\r') ? text.slice(0, -1) : text;
}

function columnsOf(row: string): number {
  const cells = row.trim().replace(/^\||(?<!\\)\|$/g, '');
  return cells.split(/(?<!\\)\|/).length;
}
