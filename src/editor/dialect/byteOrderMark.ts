import type { MarkdownConfig } from '@lezer/markdown';

/** A text may begin with a byte-order mark, which nobody sees: its first line is read as if it weren't there. */
export const OrvuByteOrderMark: MarkdownConfig = {
  parseBlock: [
    {
      name: 'OrvuByteOrderMark',
      before: 'IndentedCode',
      parse(cx, line) {
        if (cx.lineStart !== 0 || line.basePos !== 0 || !line.text.startsWith('\uFEFF')) return false;
        line.moveBase(1);
        // Null has the line read on from its new start.
        return null;
      },
    },
  ],
};
