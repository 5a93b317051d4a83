import { expect, test } from 'vitest';
import { findFrontmatter } from '../../shared/text/frontmatterBounds';
import { markdownNodeNames } from '../dialect/nodeNames';
import { noteParser } from '../dialect/noteParser';

const lines = ['---', '---\r', '--- \t', '\uFEFF---', ' ---', '----', 'a: 1', ''];

test('the grammar and `findFrontmatter` agree on where frontmatter is and which line closes it', () => {
  const texts = lines.flatMap((a) => lines.flatMap((b) => lines.map((c) => `${a}\n${b}\n${c}`)));
  for (const text of [...lines, ...texts]) {
    const node = noteParser.parse(text).topNode.getChild(markdownNodeNames.frontmatter);
    const closing = node?.getChildren(markdownNodeNames.frontmatterMark)[1];
    const block = findFrontmatter(text);
    expect(block && { closesAt: block.closed ? block.to : undefined }, JSON.stringify(text)).toEqual(
      node && { closesAt: closing?.from },
    );
  }
});
