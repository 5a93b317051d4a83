import type { MarkdownConfig } from '@lezer/markdown';

/**
 * A dash by itself below a text is an item that is being written. CommonMark would make a heading of the text, until the
 * first letter of the item is there.
 */
export const OrvuEmptyItem: MarkdownConfig = {
  parseBlock: [
    {
      name: 'OrvuEmptyItem',
      endLeaf: (_, line) => /^-\s*$/.test(line.text.slice(line.pos)),
    },
  ],
};
