/*
 * Shows what the editor puts in place of Markdown: tables, pictures, players, embedded notes, web
 * addresses, formulas and components. Most samples build the widgets directly and hand them to
 * NoteSample as lines, where an inner array is one line mixing words and widgets. Tasks go another
 * way: a real editor gets the text and works out its own decorations. The widgets are made when
 * the module loads, so a sample that can't be built fails at once.
 */
import { noteParser } from '../../../../src/editor/dialect/noteParser';
import { livePreviewDecorations } from '../../../../src/editor/preview/livePreview';
import { embedClass } from '../../../../src/editor/preview/previewClasses';
import { EmbedNoticeWidget } from '../../../../src/editor/widgets/EmbedNoticeWidget';
import { HtmlWidget } from '../../../../src/editor/widgets/HtmlWidget';
import { ImageWidget } from '../../../../src/editor/widgets/ImageWidget';
import { livePreviewWidgets } from '../../../../src/editor/widgets/livePreviewWidgets';
import { MathWidget } from '../../../../src/editor/widgets/MathWidget';
import { AudioWidget, VideoWidget } from '../../../../src/editor/widgets/mediaWidgets';
import { NoteEmbedWidget } from '../../../../src/editor/widgets/NoteEmbedWidget';
import { TableWidget } from '../../../../src/editor/widgets/TableWidget';
import { UrlChipWidget } from '../../../../src/editor/widgets/UrlChipWidget';
import { cleanHtml } from '../../../../src/shared/html/cleanHtml';
import { hills } from '../pictures';
import { sampleAudioUrl } from '../sampleAudio';
import { EditorSample, NoteSample } from '../samples';
import type { GallerySection } from '../section';

export const widgetSections: readonly GallerySection[] = [
  { title: 'In a note: tables', Samples: Tables },
  { title: 'In a note: pictures', Samples: Pictures },
  { title: 'In a note: recordings and films', Samples: Media },
  { title: 'In a note: other notes', Samples: Notes },
  { title: 'In a note: web addresses', Samples: Addresses },
  { title: 'In a note: formulas and components', Samples: Formulas },
  { title: 'In a note: tasks', Samples: Tasks },
];

/** Notes that the samples link to; every other one is missing. */
const resolve = (target: string) => (target.startsWith('Missing') ? null : `${target}.md`);

/**
 * Parses the source and passes on the Table node alone as a tree. Its positions count from the
 * start of the table, so the source must begin with the table to keep text and tree aligned.
 */
function table(source: string): TableWidget {
  const tree = noteParser.parse(source).topNode.getChild('Table')?.toTree();
  // Without this, a slip in a sample, such as a broken delimiter row, would give a widget with no
  // tree.
  if (!tree) throw new Error(`No table: ${source}`);
  return new TableWidget(source, tree, resolve);
}

/**
 * Calls table while the module loads, which is why resolve has to be defined above. The empty last
 * cell of one row is meant to be seen.
 */
const bulbs = table(`| Bulb | Depth | Where |
|---|--:|---|
| Garlic | 5 cm | Bed 2, south edge |
| Tulips | 15 cm | |
| Crocus | 8 cm | Lawn, in drifts |`);

/**
 * Raw, so that \| reaches the parser with its backslash and stays inside the cell. A backtick
 * can't be escaped that way without leaving the backslash in the text, so the code cell is put in
 * as an expression. The table mixes alignments, a found and a missing link, right-to-left text and
 * a line break, and is wide enough to test scrolling.
 */
const neighbours = table(String.raw`| Who | What they grow | When they water | How many | Since | Remarks |
|:--|---|:-:|--:|--:|---|
| [[People/Greta\|Greta]] | Beans, **beans** and ~~peas~~ beans | ${'`06:30`'} | 1,240 | 2019 | ==Swaps seeds== each spring, and #garden tips whenever someone walks past the gate |
| [[Missing neighbour]] | Pears $a\|b$ &amp; quinces | never | 7 | 2024 | [Her page](https://pears.example/), or https://quinces.example |
| أم عثمان | نعناع | 21:00 | 12 | 2008 | First line<br>second line |`);

const tableLines = ['Sown last week:', bulbs, 'What the others do:', neighbours];

function Tables() {
  return <NoteSample lines={tableLines} />;
}

/**
 * The last argument says whether the picture is a block of its own, as here, or stands among
 * words. A null width or height leaves that side unset.
 */
const picture = (width: number | null, height: number | null = null) =>
  new ImageWidget(hills, 'Hills at dusk', width, height, 'hills.svg', true);
/**
 * An empty data URL holds no picture, so loading fails without a request over the network.
 */
const lost = (block: boolean) => new ImageWidget('data:,', '', null, null, 'the shed before the storm.png', block);
const pictureLines = [
  picture(null),
  picture(120),
  picture(120, 120),
  [
    'One ',
    new ImageWidget(hills, '', 48, null, 'hills.svg', false),
    ' among words, and one that is gone: ',
    lost(false),
  ],
  lost(true),
  new EmbedNoticeWidget(embedClass.unresolved, 'unresolved embed', 'Plans/Shed roof, second try', true),
];

function Pictures() {
  return <NoteSample lines={pictureLines} />;
}

/**
 * Two recordings that can play, one under a very long name, then a recording and a film whose
 * empty sources can't.
 */
const mediaLines = [
  new AudioWidget(sampleAudioUrl(95), 'rain-on-the-shed.ogg'),
  new AudioWidget(
    sampleAudioUrl(5),
    '2026-10-05 Allotment committee, second part, with the discussion about hoses.ogg',
  ),
  new AudioWidget('data:,', 'lost.ogg'),
  new VideoWidget('data:,', 'robin-film.webm'),
];

function Media() {
  return <NoteSample lines={mediaLines} />;
}

const soil = cleanHtml(`<p>About the whole plot.</p><h3 id="bed-2">Bed 2</h3>
<p>Loam over clay, pH 6.4 in spring. Lime lightly once the beans are out; never together with manure.</p>
<ul><li>Beans</li><li>Garlic</li></ul><h3 id="bed-3">Bed 3</h3>`);

/**
 * The anchor is used twice: by itself to find the section, and after a # in the label, as in 'Soil
 * notes#Bed 2'. Without an anchor the whole note is meant and the label is the bare name.
 */
const note = (anchor: string | null, render = () => soil) =>
  new NoteEmbedWidget('Soil notes.md', anchor, anchor ? `Soil notes#${anchor}` : 'Soil notes', true, 0, render, null);
/**
 * Three outcomes: a section that soil has, one it lacks, as its headings end at Bed 3, and a note
 * that can't be rendered.
 */
const noteLines = [
  note('Bed 2'),
  note('Bed 9'),
  note(null, () => {
    // Thrown from inside the render callback, so the widget meets it the way it would meet a
    // failing host.
    throw new Error('The host has no such note');
  }),
];

function Notes() {
  return <NoteSample lines={noteLines} />;
}

const hut = 'https://hut.example.org/above-the-lake';
/**
 * What is known about a web page. Both samples share one address and differ in title, description
 * and card picture, so differences between their chips come from those fields.
 */
const page = (title: string, description: string | null, cardUrl: string | null) => ({
  url: hut,
  title,
  description,
  siteName: null,
  iconUrl: hills,
  cardUrl,
  status: 'ok',
});
const known = page(
  'The hut above the lake',
  'Eight beds, a wood stove and no shower. Open from May to October.',
  hills,
);
const long = page('Everything that has ever been said about the hut above the lake, in order', null, null);
/**
 * Each kind of page is shown among words with false and on a line of its own with true. Where the
 * third argument is left out, nothing is known about the page and the address is all there is to
 * show.
 */
const addressLines = [
  [
    'We could book ',
    new UrlChipWidget(hut, false, known),
    ' or ask at ',
    new UrlChipWidget('https://inn.example', false),
  ],
  ['Long: ', new UrlChipWidget(hut, false, long)],
  new UrlChipWidget(hut, true, known),
  new UrlChipWidget(hut, true, long),
  new UrlChipWidget('https://inn.example/rooms?from=2026-10-16&to=2026-10-18', true),
];

function Addresses() {
  return <NoteSample lines={addressLines} />;
}

/**
 * Backslashes are doubled because these are ordinary strings: '\\pi' is \pi to the formula. The
 * component gets its words as content too, which can be read even where the element is not
 * defined.
 */
const formulaLines = [
  ['With ', new MathWidget('V = \\pi r^2 h', false, false), ' the barrel holds 210 litres.'],
  new MathWidget('\\int_0^h \\pi r(x)^2 \\, dx = \\frac{\\pi h}{3} (R^2 + R r + r^2)', true, true),
  new HtmlWidget('<orvu-progress value="3" max="8">Three of eight beds are dug.</orvu-progress>', true, 'A note.md'),
];

function Formulas() {
  return <NoteSample lines={formulaLines} />;
}

const tasks = `- [x] Cut back the raspberries
- [ ] Wrap the fig before the 20th, trunk and all, and don’t forget the pots by the gate
  - [ ] string
  - [x] more string`;
/**
 * Shared by both extensions, so that decorations and widgets resolve links in the same way and for
 * the same note.
 */
const place = { path: 'Sample.md', resolve, onNavigate: () => {} };
const taskExtensions = [
  livePreviewDecorations(place),
  livePreviewWidgets({ ...place, renderNote: () => soil, mountEmbed: () => null }),
];

/**
 * Editable, unlike a list of ready-made widgets: putting the cursor into a line shows how the
 * preview and the text behind it work together, with tasks both ticked and open on two levels.
 */
function Tasks() {
  return <EditorSample editable doc={tasks} extensions={taskExtensions} />;
}
