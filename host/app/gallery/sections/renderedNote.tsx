/*
 * Shows notes as they look when read, rendered by a real host that runs in the browser on
 * in-memory files. The Markdown samples below go through that host, become host HTML and are put
 * on the page, either boxed like an embed or as a page of their own. The samples are written to
 * touch many constructs, so a change in rendering shows up here.
 */
import { useMemo } from 'preact/hooks';
import { hostHtml } from '../../../../src/bridge/hostHtml';
import { HtmlContent } from '../../../../src/shared/html/HtmlContent';
import { createHost } from '../../../core/createHost';
import { memoryFiles } from '../../../core/memoryFiles';
import { hills } from '../pictures';
import type { GallerySection } from '../section';

export const renderedNoteSections: readonly GallerySection[] = [
  { title: 'A note to read: words and lists', Samples: () => <Card text={wordsAndLists} /> },
  { title: 'A note to read: boxes', Samples: () => <Card text={boxes} /> },
  { title: 'A note to read: on a page of its own', Samples: () => <Page text={letter} /> },
];

/**
 * Stored beside every sample as 'Soil notes.md', so links and embeds of that name find a note.
 */
const soil = '## Bed 2\n\nLoam over clay, pH 6.4 in spring. Lime lightly once the beans are out.';

/**
 * Goes from inline marks through nested lists and tasks to the lower headings and a footnote.
 * 'Soil notes' exists in the host's files and 'Hinges' does not, so a found and a missing link can
 * be compared.
 */
const wordsAndLists = `# Putting the garden to bed

**Two** dry weekends are *left* before the clocks change. ~~Courgettes~~ go on the [[Soil notes|heap]], ==before the 20th==, and the shed gets \`new\` [[Hinges]]. #garden H<sub>2</sub>O, <kbd>Ctrl</kbd>[^tap]

### To lift

- Dahlias, all of them
  - the white one
    - with its label
- Gladioli
  1. shake
  2. dry

### To do

- [x] Cut back the raspberries
- [ ] Wrap the fig, trunk and all, even if it looks as though winter had forgotten us
  - [ ] string

#### Fourth
##### Fifth
###### Sixth

> Plant garlic on the shortest day,
> pull it on the longest.

***

Off it goes.

[^tap]: Battery changed in **May**.`;

/**
 * Covers callouts, a table, code, a formula and embeds. Backticks are escaped and backslashes
 * doubled because this is a template literal: \\pi reaches the host as \pi. One embed finds its
 * note and the other names a note that was never written, which shows the missing case.
 */
const boxes = `> [!tip] Leave the seed heads standing
> Finches feed on them until January.
>
> > [!warning] Not the thistles
> > They travel.

> [!question]- Where is the blue bowl?
> By the gate.

> [!pears]
> Any word works.

| Bulb | Depth | Where | |
|:--|--:|:-:|--|
| Garlic | 5 cm | Bed 2 | south edge |
| Tulips | 15 cm | \`pear\` | under the tree, where nobody digs |

\`\`\`yaml
zone: raised beds
minutes: 4   # was 12, which was more than anybody could want
\`\`\`

A round bed has $A = \\pi r^2$:

$$
r = 1.2
$$

![[Soil notes]]

![[The note I lost on the train]]

![Hills at dusk](${hills.replace(/[()]/g, encodeURIComponent)})`;

/**
 * A short mix of constructs for the version that keeps its article, where the spacing between
 * blocks of different kinds can be judged.
 */
const letter = `# A letter

Dear Greta, the ==beans== are in. What else happened:

- [[Soil notes]] has a new page
- [ ] I still owe you a jar

> [!info] The tap
> It's by plot 12.

\`\`\`
gate: lift, then push
\`\`\`

## Next time

Bring the **big** scissors.`;

/** The host runs in the gallery too: what is seen is what it makes of a note. */
function rendered(text: string): string {
  const files = memoryFiles();
  // Both files must be there before the render call, as the sample may link to or embed the
  // second. A fresh set is made for each call, so samples can't see one another.
  for (const [path, content] of [['Note.md', text] as const, ['Soil notes.md', soil] as const]) {
    files.write(path, new TextEncoder().encode(content));
  }
  return String(
    createHost(files)
      .connect(null, () => {})
      .call('render', ['Note.md']),
  );
}

/** In a box, a note is shown without its page. */
function Card({ text }: { readonly text: string }) {
  // Takes off the article tag at the start and its closing tag at the end; the g flag is what lets
  // one replace do both. The opening tag has to match to the letter, or it stays in the box.
  // Memoised on the text, so a host isn't started again on each render.
  const html = useMemo(
    () => hostHtml(rendered(text).replace(/^<article class="orvu-note">|<\/article>$/g, '')),
    [text],
  );
  return <HtmlContent html={html} class="orvu-embed" />;
}

/**
 * Keeps the article, unlike Card, so that the styles for a whole note apply.
 */
function Page({ text }: { readonly text: string }) {
  const html = useMemo(() => hostHtml(rendered(text)), [text]);
  return <HtmlContent html={html} class="gallery-flush" />;
}
