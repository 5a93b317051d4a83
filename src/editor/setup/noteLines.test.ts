import '../../design/tokens.css';
import '../../design/sheets/content.css';
import { expect, onTestFinished, test } from 'vitest';
import { createEditor } from './createEditor';

const note = `---
a: 1
---
# Title
text
> quote
- item
  more of it
  - [ ] inner
\`\`\`
code
\`\`\`
שלום`;

test('lines are set as what they are, and their texts begin at one edge', async () => {
  await Promise.all(
    ['16px "Inter Variable"', '16px "JetBrains Mono Variable"'].map((font) => document.fonts.load(font)),
  );
  const { view, destroy } = createEditor({ doc: note, editable: true, parent: document.body });
  onTestFinished(destroy);
  const edge = view.contentDOM.getBoundingClientRect().left;
  const start = (text: string) => Math.round((view.coordsAtPos(note.indexOf(text), 1)?.left ?? 0) - edge);

  const lines = () => [...view.contentDOM.querySelectorAll('.cm-line')];
  const classes = (line: Element) => [...line.classList].filter((name) => name.startsWith('orvu')).join(' ');
  await expect
    .poll(() => lines().map(classes))
    .toEqual([
      'orvu-fence orvu-fence-head',
      'orvu-fence',
      'orvu-fence orvu-fence-foot orvu-frontmatter-foot',
      'orvu-h1',
      '',
      'orvu-quote-line',
      'orvu-li orvu-li-d1',
      'orvu-li orvu-li-d1',
      'orvu-li orvu-li-d2',
      'orvu-fence orvu-fence-head',
      'orvu-fence',
      'orvu-fence orvu-fence-foot',
      '',
    ]);
  const starts = { Title: 40, text: 40, quote: 54, item: 64, 'more of': 64, inner: 88, code: 40 };
  for (const [text, at] of Object.entries(starts)) expect.soft(Math.abs(start(text) - at), text).toBeLessThan(3);
  expect(
    lines()
      .map((line) => getComputedStyle(line).direction)
      .indexOf('rtl'),
  ).toBe(lines().length - 1);
});
