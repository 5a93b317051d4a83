/*
 * Shows how Markdown looks in a note by opening real editors on fixed texts with the live preview
 * switched on. One preview extension is built when the module loads and handed to all of these
 * editors. The last section adds the format toolbar, first as a still picture and then as the
 * working one over selected text.
 */
import { formatButtons, stylerExtension } from '../../../../src/editor/format/FormatToolbar';
import { formatStateListener } from '../../../../src/editor/format/formatState';
import { livePreviewDecorations } from '../../../../src/editor/preview/livePreview';
import { Icon } from '../../../../src/shared/icons/Icon';
import { EditorSample, StillScreen } from '../samples';
import type { GallerySection } from '../section';

export const editorSections: readonly GallerySection[] = [
  { title: 'In a note: headings and words', Samples: Words },
  { title: 'In a note: lists and quotes', Samples: Lists },
  { title: 'In a note: callouts', Samples: Callouts },
  { title: 'In a note: code', Samples: Code },
  { title: 'In a note: folds', Samples: Folds },
  { title: 'Over selected text', Samples: Formats },
];

/**
 * The samples have no vault behind them, so a link resolves to its own target text and following
 * it does nothing.
 */
const preview = livePreviewDecorations({ path: 'Sample.md', resolve: (target) => target, onNavigate: () => {} });

/**
 * String.raw keeps the backslashes of \*this\*, which a plain template would swallow, turning the
 * escaped stars into italics. For the same reason the inline code is inserted as an expression: a
 * backtick escaped inside a raw template would keep its backslash in the text.
 */
const words = String.raw`# What the garden taught me, in a title of two rows

**Bold** for what matters, *italics* for what I mean, ~~struck out~~ for courgettes, ==marked== for tomorrow, ${'`code`'} for machines.

## The second size
### The third
#### The fourth
##### The fifth
###### The sixth

With a line under it
---
To [[Compost]], to [[Soil notes|other words]], to the [hut](https://hut.example), to a #tag, a [label][hut] and a footnote.[^1] Not \*this\*, and H<sub>2</sub>O.

***

[hut]: https://hut.example "Eight beds"
[^1]: Down here, where the small print lives.`;

function Words() {
  return <EditorSample editable doc={words} extensions={preview} />;
}

/**
 * The numbered list starts at 9 so that its marker grows from one digit to two, and the quote
 * holds a list of its own.
 */
const lists = `- Tea
- Things to go with tea, which are more than fit into one row
  - bread
    - with butter

9. Lift
10. Push

> The trouble with a shed is that it gives you hope.
> - Says who?`;

function Lists() {
  return <EditorSample editable doc={lists} extensions={preview} />;
}

const kinds = ['note', 'tip', 'question', 'bug', 'pears'];
/**
 * An entry such as 'tip' becomes the lines "> [!tip] A tip" and "> Water in the morning." The
 * blank line put in by join is needed, as without it the callouts would run together into one
 * quote. This is a plain template, so the escaped backticks of the code fence come out as bare
 * ones.
 */
const callouts = `${kinds.map((kind) => `> [!${kind}] A ${kind}\n> Water in the morning.`).join('\n\n')}

> [!info] One with another inside
> Before it
> > [!warning] Inside
> > Third step creaks.
>
> \`\`\`js
> after.it();
> \`\`\``;

function Callouts() {
  return <EditorSample editable doc={callouts} extensions={preview} />;
}

/**
 * One fence names its language and one does not, to compare code with and without it.
 */
const code = `\`\`\`js
// how long until the frost
const nights = forecast.filter((night) => night.low <= 0);
\`\`\`

\`\`\`
no language at all
\`\`\``;

function Code() {
  return <EditorSample editable doc={code} extensions={preview} />;
}

/**
 * Holds both kinds of fold: headings with text below them, and callouts whose sign after the type,
 * minus or plus, says whether they start closed or open.
 */
const foldable = `Press the signs.

## Before the first frost
Cut back the raspberries, wrap the fig.

## A heading so long that it needs a second row
Lift the dahlias.

> [!tip]- Closed until someone opens it
> Finches feed on the seed heads until January.

> [!info]+ Open, with a title that fills its line to the end
> Ladybirds winter in the hollow stems.`;

function Folds() {
  return <EditorSample editable doc={foldable} extensions={preview} />;
}

const formatted = 'Select a few words **of this text** to format them.';
/**
 * CodeMirror accepts nested arrays of extensions, so the shared preview goes in as one element
 * beside the two that the toolbar needs.
 */
const formatting = [preview, formatStateListener(), stylerExtension({ enabled: () => true })];

/**
 * The upper toolbar is drawn by hand from formatButtons so that it can be seen without selecting
 * anything. Link is not taken from that list but added here, and only bold is shown as pressed.
 * The buttons have no handlers; formatting works in the editor below.
 */
function Formats() {
  return (
    <div class="gallery-stack">
      <StillScreen height={72}>
        <div class="orvu-styler" data-open="true" style={{ left: '12px', top: '12px' }}>
          {[...formatButtons, { id: 'link', label: 'Link', icon: 'link' }].map(({ id, label, icon }) => (
            <button type="button" key={id} class="orvu-styler-btn" aria-label={label} aria-pressed={id === 'bold'}>
              <Icon name={icon} />
            </button>
          ))}
        </div>
      </StillScreen>
      <EditorSample editable doc={formatted} extensions={formatting} />
    </div>
  );
}
