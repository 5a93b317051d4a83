/*
 * Tests diagrams and charts from their source in a note to the drawing on screen, the copy that
 * the host keeps and the picture on the clipboard. Diagrams are drawn in an iframe, which is
 * loaded once before all tests with a page built for them. The tests then read the text of the
 * drawings and the calls that the host has received. The host is reset after each test, so calls
 * are counted per test.
 */
import { host } from '../support/pageHost';
import '../../src/design/sheets/design-components.css';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { installHostClipboard } from '../../src/bridge/hostClipboard';
import { normaliseColour } from '../../src/diagram/palette';
import { loadDiagramFrame } from '../../src/editor/diagrams/diagramClient';
import { orvuContent } from '../../src/shell/orvuContent';
import { diagramPage, letFrameImport } from '../support/testFrame';
import { openText, startPage } from '../support/testPage';

beforeAll(async () => {
  installHostClipboard();
  startPage();
  const written = await diagramPage();
  // Whatever address an iframe is given, it gets the built page as its content instead. This has
  // to be in place before the diagram frame is loaded.
  Object.defineProperty(HTMLIFrameElement.prototype, 'src', {
    set(this: HTMLIFrameElement) {
      this.srcdoc = written;
    },
  });
  const { contentWindow } = await loadDiagramFrame();
  if (contentWindow) letFrameImport(contentWindow);
});
afterEach(() => host.reset());

const fence = (source: string, word = 'mermaid') => `\`\`\`${word}\n${source}\n\`\`\``;
/**
 * One entry for each place with a drawing, as only the light version is counted. The words of a
 * drawing run together in the order of the SVG, so the label `rain` comes before `Sow` and `Reap`.
 */
const words = () => Array.from(document.querySelectorAll('.orvu-diagram-light svg'), (svg) => svg.textContent);
const calls = (method: string) => host.calls.filter((call) => call.method === method).map(({ args }) => args);

async function choose(item: string): Promise<void> {
  await userEvent.click(page.getByRole('button', { name: 'More actions' }).first());
  await userEvent.click(page.getByRole('menuitem', { name: item }));
}

test('a diagram is drawn once for all places that show it, and kept', async () => {
  const garden = fence('flowchart LR\n  Sow -->|rain| Reap');
  host.files.write('a.md', `# A\n\n${garden}\n\nagain\n\n${garden}\n`);
  host.files.write('b.md', `# B\n\n${garden}\n`);
  await openText('a.md');
  await expect.poll(words).toEqual(['rainSowReap', 'rainSowReap']);
  await openText('b.md');
  await expect.poll(words).toEqual(['rainSowReap']);
  // Three places in two notes show the same source, yet the host was given a drawing only once.
  expect(calls('diagramPut')).toHaveLength(1);
});

test('a host need only mark the diagrams that it has no drawing of', async () => {
  let kept = '';
  host.answer('diagramPut', (_: string, light: string) => {
    kept = light;
  });
  // Until a drawing has been handed over, the host answers with a bare marker and no source in it.
  // Afterwards it answers with the drawing it kept.
  host.answer('diagramHtml', () =>
    kept ? `<div><p class="orvu-diagram-light">${kept}</p></div>` : '<div data-state="unrendered"></div>',
  );
  host.files.write('plain.md', `# Plain\n\n${fence('flowchart LR\n  Dig --> Rest')}\n`);
  await openText('plain.md');
  await expect.poll(words).toEqual(['DigRest']);
});

test('a mistake is told above the source, and gone with it', async () => {
  host.files.write('c.md', `# C\n\n${fence('flowchart LR\n  Sow -->')}\n`);
  await openText('c.md');
  const mistake = () => document.querySelector('[data-state=failed]')?.getAttribute('data-error');
  await expect.poll(mistake).toContain('line 2');
  await userEvent.click(page.getByRole('button', { name: 'Edit' }));
  // Goes down to the faulty line and completes the arrow to `Sow --> Reap`. Ctrl+Home then takes
  // the caret out of the block.
  await userEvent.keyboard('{ArrowDown}{End} Reap{Control>}{Home}{/Control}');
  // Nothing is drawn while someone writes.
  await expect.poll(words).toEqual(['SowReap']);
});

test('a diagram runs nothing, whatever it asks for, and leads to the web only', async () => {
  const attacked = vi.fn();
  const frame = (await loadDiagramFrame()).contentWindow;
  // Put into the page and the frame alike, so that a call from either of them would be noticed.
  for (const place of [window, frame]) Object.assign(place ?? {}, { attacked });
  const source = `%%{init: {"securityLevel": "loose", "htmlLabels": true, "flowchart": {"htmlLabels": true}}}%%
flowchart LR
  A["<img src=x onerror=attacked()>"] --> B --> C
  click A call attacked()
  click B "javascript:attacked()"
  click C "https://a.example/"`;
  host.files.write('e.md', `# E\n\n${fence(source)}\n`);
  await openText('e.md');
  await expect.poll(() => words().length).toBe(1);
  // Clicks every element of the drawing, since it isn't known which of them carries a link. They
  // bubble, so a listener further up gets them as well.
  for (const part of document.querySelectorAll('.orvu-diagram-light svg *')) {
    part.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
  }
  const opened = host.events.all
    .filter(({ name }) => name === 'navigate')
    .map(({ payload }) => JSON.stringify(payload));
  // Several elements of one link may report the same target, hence the set. Of the three `click`
  // lines only the one with the web address may appear in it.
  expect(new Set(opened)).toEqual(new Set(['{"target":"https://a.example/","kind":"web"}']));
  expect(attacked).not.toHaveBeenCalled();
});

test('diagrams can be drawn ahead of time; what can’t be drawn is left out', async () => {
  await expect(orvuContent.renderDiagrams('{}')).rejects.toThrow(
    'orvuContent.renderDiagrams: expected a list of sources',
  );
  // The number isn't a source and `nonsense` isn't a diagram. Both are passed over without an
  // error, and the third is still drawn and handed over.
  await orvuContent.renderDiagrams(JSON.stringify([1, 'nonsense', 'flowchart LR\n  Rest']));
  expect(calls('diagramPut').map(([source]) => source)).toEqual(['flowchart LR\n  Rest']);
});

test('a chart is copied as the picture that people see, or as its data', async () => {
  const rain =
    'type: bar\nsource: { values: [{ month: May, rain: 4 }, { month: June, rain: 6 }] }\nx: month\ny: [rain]';
  host.files.write('d.md', `# D\n\n${fence(rain, 'chart')}\n`);
  await openText('d.md');
  await choose('Copy data as TSV');
  await expect.poll(() => calls('host.copyText')).toEqual([['month\train\nMay\t4\nJune\t6']]);
  await choose('Copy as PNG');
  await expect.poll(() => calls('host.copyImage')).toHaveLength(1);

  const [[png] = []] = calls('host.copyImage');
  const picture = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob());
  const canvas = new OffscreenCanvas(picture.width, picture.height).getContext('2d');
  canvas?.drawImage(picture, 0, 0);
  // Takes CSS pixels, while the picture is in device pixels: at a ratio of 2, the point 50 is read
  // at 100. The fourth value, the opacity, is dropped.
  const colourAt = (x: number, y: number) => {
    const [red, green, blue] = canvas?.getImageData(x * devicePixelRatio, y * devicePixelRatio, 1, 1).data ?? [];
    return normaliseColour(`rgb(${red} ${green} ${blue})`);
  };
  const chart = document.querySelector('.orvu-chart')?.getBoundingClientRect() ?? new DOMRect();
  const bar = document.querySelector('.orvu-chart rect') ?? document.body;
  const { x, y } = bar.getBoundingClientRect();
  // The chart begins 16 pixels in from the edge of the picture, and 4 and 8 more lead into the
  // bar. A bar 30 pixels from the left of the chart is thus read at 50.
  expect(colourAt(x - chart.x + 16 + 4, y - chart.y + 16 + 8)).toBe(normaliseColour(getComputedStyle(bar).fill));
  const paper = getComputedStyle(document.documentElement).getPropertyValue('--orvu-surface-1');
  // The point lies in the margin around the chart, which has to have the colour of the page's
  // surface too.
  expect(colourAt(1, 1)).toBe(normaliseColour(paper));
});
