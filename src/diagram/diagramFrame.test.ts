import { beforeAll, expect, test } from 'vitest';
import { diagramPage, letFrameImport } from '../../tests/support/testFrame';
import { cleanHtml } from '../shared/html/cleanHtml';
import type { DiagramResult } from './messages';
import { svgSize } from './renderBothThemes';

let frame: Awaited<ReturnType<typeof openFrame>>;

beforeAll(async () => {
  frame = await openFrame();
});

const tellableColours = `<style>
  :root { --orvu-surface-3: oklch(1 0 0); --orvu-border-default: no colour }
  :root[data-theme="dark"] { --orvu-surface-3: rgb(0 0 0 / 0.5) }
</style>`;

async function openFrame() {
  const element = document.createElement('iframe');
  element.srcdoc = await diagramPage(tellableColours);
  const loaded = new Promise((resolve) => element.addEventListener('load', resolve));
  document.body.append(element);
  await loaded;
  const opened = element.contentDocument?.defaultView;
  if (!opened) throw new Error('The frame has no window');
  return letFrameImport(opened);
}

let lastId = 0;

async function ask(asked: Window, source: string): Promise<DiagramResult> {
  lastId += 1;
  const id = lastId;
  const answer = messageWith((data) => Object(data).id === id);
  asked.postMessage({ orvu: 'diagram-request', id, source }, location.origin);
  return (await answer).data;
}

function messageWith(isMeant: (data: unknown) => boolean): Promise<MessageEvent> {
  return new Promise((resolve) => {
    addEventListener('message', function listen(event) {
      if (!isMeant(event.data)) return;
      removeEventListener('message', listen);
      resolve(event);
    });
  });
}

async function draw(source: string, asked: Window = frame) {
  const result = await ask(asked, source);
  if (!result.ok) throw new Error(result.message);
  const { light, dark, width, height } = result;
  return { light, dark, width, height };
}

const parse = (svg: string) => new DOMParser().parseFromString(svg, 'image/svg+xml').documentElement;

const flowchart = 'flowchart LR\n  Sow -->|rain| Reap';

test('a diagram comes back in the colours of both themes, whatever theme the frame itself has', async () => {
  const root = frame.document.documentElement;
  root.dataset.theme = 'dark';
  const { light, dark, width, height } = await draw(flowchart);
  const [lightNode, darkNode] = [light, dark].map((svg) => parse(svg).querySelector('.node rect'));
  expect(lightNode?.getAttribute('fill')).toBe('#ffffff');
  expect(lightNode?.getAttribute('stroke')).toBe('#ff00ff');
  expect(darkNode?.getAttribute('fill')).toBe('rgba(0, 0, 0, 0.502)');
  expect(parse(light).textContent).toBe('rainSowReap');
  expect(parse(light).getAttribute('viewBox')).toBe(`0 0 ${width} ${height}`);
  expect(root.dataset.theme).toBe('dark');
});

test('a source gives the same texts each time, alone or while others are drawn, with ids of its own', async () => {
  const sources = [
    flowchart,
    'sequenceDiagram\n  Mia->>Shop: Bread?\n  Note over Mia: Before noon',
    'classDiagram\n  Plant <|-- Bean',
    'gantt\n  dateFormat YYYY-MM-DD\n  Shed: 2020-01-01, 99999d',
  ];
  const together = await Promise.all(sources.map((source) => draw(source)));
  const another = await openFrame();
  for (const [index, source] of sources.entries()) {
    const alone = await draw(source, another);
    expect(alone).toEqual(together[index]);
    for (const theme of ['light', 'dark'] as const) {
      const svg = parse(alone[theme]);
      expect(svg.id).toMatch(new RegExp(`^orvu-d-[0-9a-f]{8}-${theme}$`));
      for (const { id } of svg.querySelectorAll('[id]')) expect(id.startsWith(svg.id), id).toBe(true);
    }
  }
});

test.each([
  'flowchart TD\n  Sow[Sow & rake] -->|rain| Reap{Ripe?}\n  subgraph Bed\n    Reap --> Eat((Eat))\n  end',
  'sequenceDiagram\n  autonumber\n  actor Mia\n  loop Daily\n    Mia->>Mia: Eat\n  end',
  'classDiagram\n  Plant "1" *-- "many" Leaf : has',
  'stateDiagram-v2\n  [*] --> Seed\n  Seed --> [*] : water',
  'erDiagram\n  GARDEN ||--o{ BED : has',
  'gantt\n  dateFormat YYYY-MM-DD\n  section Walls\n  Frame :crit, 2020-01-01, 6d',
  'pie showData title Harvest\n  "Beans" : 42\n  "Peas" : 20',
  'mindmap\n  root((Garden))\n    Beds\n    Water',
  'gitGraph\n  commit\n  branch sprout\n  commit tag: "v1"',
])('the page takes %j as it is drawn', async (source) => {
  const { light, dark } = await draw(source);
  const shown = (html: string) => Object.assign(document.createElement('div'), { innerHTML: html }).innerHTML;
  expect(shown(cleanHtml(light))).toBe(shown(light));
  expect(shown(cleanHtml(dark))).toBe(shown(dark));
});

test('a diagram that asks for the ELK layout is drawn with the usual one', async () => {
  const { light, dark } = await draw(`---\nconfig:\n  layout: elk\n---\n${flowchart}`);
  const usual = await draw(flowchart);
  expect(parse(light).innerHTML).toBe(parse(usual.light).innerHTML);
  expect(parse(dark).innerHTML).toBe(parse(usual.dark).innerHTML);
});

test('a mistake in the source is answered with where it is', async () => {
  const result = await ask(frame, 'flowchart LR\n  Sow -->');
  expect(result).toMatchObject({ ok: false, message: expect.stringContaining('line 2') });
});

test('a page without an origin gets its answer, and what is no request gets none', async () => {
  const sender = document.createElement('iframe');
  sender.setAttribute('sandbox', 'allow-scripts');
  sender.srcdoc = `<script>
    const answers = [];
    addEventListener('message', ({ data }) => {
      answers.push(data);
      if (data.id === 3) parent.postMessage(answers, '*');
    });
    const requests = [null, { orvu: 'other', id: 1, source: 'pie' }, { orvu: 'diagram-request', id: 2 }];
    for (const request of [...requests, { orvu: 'diagram-request', id: 3, source: 'pie' }])
      parent[0].postMessage(request, '*');
  </script>`;
  const answers = messageWith(Array.isArray);
  document.body.append(sender);
  expect((await answers).data).toMatchObject([{ orvu: 'diagram-result', id: 3 }]);
});

test('the frame runs no text as code', () => {
  expect(() => frame.eval('1')).toThrow('unsafe-eval');
});

test.each([
  ['<svg viewBox="0,0,640,480" width="100%"/>', 640, 480],
  ['<svg viewBox="0 0 640" width="300px"/>', 300, 0],
])('%s measures %i by %i', (svg, width, height) => {
  expect(svgSize(svg)).toEqual({ width, height });
});
