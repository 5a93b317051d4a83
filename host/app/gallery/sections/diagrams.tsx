/*
 * Draws diagram and chart blocks outside the editor, through the same host calls, widget classes
 * and action bar. A sample asks an in-memory host for the HTML of its source and puts the result
 * into a div by hand. For a diagram this is only the first pass: the source is then rendered, the
 * pictures are handed to the host, and the HTML is asked for again. A failed rendering is marked
 * on the block already standing there.
 */
import { EditorView } from '@codemirror/view';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { setAppOrigin } from '../../../../src/bridge/vaultSettings';
import { renderDiagram } from '../../../../src/editor/diagrams/diagramClient';
import { widgetClass } from '../../../../src/editor/preview/previewClasses';
import { blockActionBar } from '../../../../src/editor/widgets/blockActionBar';
import { cleanHtml } from '../../../../src/shared/html/cleanHtml';
import { showHtml } from '../../../../src/shared/html/HtmlContent';
import { createHost } from '../../../core/createHost';
import { memoryFiles } from '../../../core/memoryFiles';
import type { GallerySection } from '../section';

/**
 * The sources are constants declared further down. Wrapping the samples in arrow functions puts
 * off reading them until a render; a direct read here would throw while the module loads.
 */
export const diagramSections: readonly GallerySection[] = [
  { title: 'Diagram', Samples: () => <Diagram source={watering} /> },
  { title: 'Diagram wider than its column', Samples: () => <Diagram source={year} /> },
  { title: 'Diagram being drawn', Samples: () => <Diagram source={watering} state="unrendered" /> },
  { title: 'Diagram with a mistake', Samples: () => <Diagram source={'flowchart LR\n  Sow -->'} /> },
  { title: 'Chart', Samples: Chart },
];

const watering = `flowchart TD
  Look[Look at the soil] --> Dry{Dry?}
  Dry -->|yes| Water
  Dry -->|no| Wait[Wait a day]
  Wait --> Look`;

const year = `gantt
  title The year in the garden
  dateFormat YYYY-MM-DD
  axisFormat %b
  section Beds
  Sow peas :done, 2025-03-01, 20d
  Plant potatoes :active, 2025-04-10, 30d
  section Trees
  Prune :crit, 2025-02-01, 25d
  Harvest :2025-09-01, 45d`;

const rain = `type: bar
source:
  values:
    - { month: Jan, rain: 40, sun: 50 }
    - { month: Feb, rain: 65, sun: 80 }
    - { month: Mar, rain: 30, sun: 120 }
x: month
y: [rain, sun]`;

/**
 * One host for the whole module, with its files in memory. Diagram and Chart both call it, and
 * what diagramPut stores for one sample is held by the same host that answers the others.
 */
const host = createHost(memoryFiles()).connect(null, () => {});

/**
 * The div is rendered empty and filled in a layout effect, when the ref is set and before the
 * browser paints. Its content is therefore not known to Preact and is replaced only by drawBlock.
 */
function Diagram({ source, state }: { readonly source: string; readonly state?: string }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // Asks the host anew at each call, which is what lets the second call show the finished
    // pictures.
    const show = () => drawBlock(place.current, widgetClass.diagram, `${host.call('diagramHtml', [source])}`, source);
    show();
    // Taken after the first drawing, so this is the element of the waiting block. On success it is
    // thrown away with that block; on failure it is still in place and receives the error.
    const waiting = place.current?.querySelector('.orvu-diagram');
    waiting?.setAttribute('role', 'group');
    // Only whether a state is given matters, not which. The block then stays as first drawn, since
    // rendering is never started.
    if (state) return;
    // Resolves to the folder of the current page without its last slash: a page at
    // /gallery/index.html gives an origin ending in /gallery.
    setAppOrigin(new URL('.', location.href).href.replace(/\/$/, ''));
    renderDiagram(source)
      .then(({ light, dark, width, height }) => {
        // Must come before show, which reads the pictures back through diagramHtml.
        host.call('diagramPut', [source, light, dark, width, height]);
        show();
      })
      .catch((error: Error) => {
        waiting?.setAttribute('data-state', 'failed');
        waiting?.setAttribute('data-error', error.message);
      });
  }, [source, state]);
  return <div ref={place} class={widgetClass.block} />;
}

/**
 * The source never changes, so the effect runs once after mounting. One host call gives the whole
 * chart, without the second pass a diagram needs.
 */
function Chart() {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => drawBlock(place.current, widgetClass.chart, `${host.call('chartHtml', [rain, ''])}`, rain), []);
  return <div ref={place} class={widgetClass.block} />;
}

/** As the editor draws it, but without a text around it. */
function drawBlock(place: HTMLElement | null, className: string, html: string, source: string): void {
  // Built complete while still detached, then swapped in with replaceChildren, so a repeated call
  // leaves one block and not two. The HTML passes through cleanHtml before it is shown. The action
  // bar wants an editor view, so it gets an empty one that is attached to nothing. Without a place
  // the block is built and dropped.
  const block = document.createElement('div');
  block.className = className;
  showHtml(block, cleanHtml(html));
  block.append(blockActionBar(new EditorView(), source, block));
  place?.replaceChildren(block);
}
