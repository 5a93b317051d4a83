/*
 * Checks that a section can be cut out of the HTML that the host renders, first on the demo note
 * and then after awkward openings. Each note goes through a host on in-memory files, is cleaned as
 * the page would clean it, and is parsed into an element. The section cutter then works on the
 * children of that article, so the tests cover host, cleaning and cutting together.
 */
import { expect, test } from 'vitest';
import everything from '../../../../demo-vault/Reference/Everything a note can do.md?raw';
import { sliceEmbedSection } from '../../../../src/editor/widgets/embedSection';
import { cleanHtml } from '../../../../src/shared/html/cleanHtml';
import { parsedHtml } from '../../../../tests/support/parsedHtml';
import { createHost } from '../../../core/createHost';
import { memoryFiles } from '../../../core/memoryFiles';

/** What the page makes of the host's HTML, without the article around it. */
function shown(markdown: string): Element {
  const files = memoryFiles();
  files.write('Note.md', new TextEncoder().encode(markdown));
  const html = String(
    createHost(files)
      .connect(null, () => {})
      .call('render', ['Note.md']),
  );
  const clean = cleanHtml(html);
  // Nothing that the host writes is refused.
  expect(clean).toBe(parsedHtml(html));
  const box = document.createElement('div');
  box.innerHTML = clean;
  const article = box.firstElementChild;
  // Stray closing tags in a note could end the article early and leave blocks beside it. The
  // cutter would then miss them, so this stops the test with a clear message.
  if (!article || box.children.length > 1) throw new Error('One article was expected');
  return article;
}

test('sections can be cut out of a note with every construct', () => {
  const note = shown(everything);
  // A missing section gives undefined through the optional call, which is what 'Tags' expects: the
  // word alone is no anchor. An anchor with ^ names a single block, other anchors name a heading.
  const words = (anchor: string) => sliceEmbedSection(note, anchor)?.map((block) => block.textContent.trim());
  expect(words('Tags')).toBeUndefined();
  expect(words('^odds')).toEqual(['A line that can be linked to.']);
  expect(words('A heading with a line under it')).toEqual([
    'A heading with a line under it',
    'Both kinds fold. Press the little arrow.',
  ]);
  expect(words('Odds and ends')?.at(-1)).toBe("That's all. If something's missing, ask Tomas, he'll explain it.");
  // The title stands above all other headings, so its section is the whole note, block for block.
  expect(sliceEmbedSection(note, 'Everything a note can do')).toHaveLength(note.children.length);
});

test.each([
  ['HTML that is never closed', '<div><b>a\n\n<table><tr><td>b'],
  ['a closed one too many', 'a</div></article>\n\n</article></div>'],
  ['words that look like HTML', 'Put a <title> and a <textarea> into the <form>\n\n<section 3 "of'],
  ['an item with a name of its own', '- a\n- b ^item\n- c'],
])('a section follows %s', (_, before) => {
  // The awkward text comes before the heading, so a tag left open or closed too often could
  // swallow or split what follows. The section must still be exactly the heading and its
  // paragraph.
  const note = shown(`${before}\n\n## Next\n\nc`);
  expect(sliceEmbedSection(note, 'Next')?.map((block) => block.textContent)).toEqual(['Next', 'c']);
});
