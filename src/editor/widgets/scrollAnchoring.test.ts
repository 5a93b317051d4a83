import '../../design/tokens.css';
import '../../design/sheets/content.css';
import type { ChangeSpec } from '@codemirror/state';
import { expect, onTestFinished, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { livePreviewDecorations } from '../preview/livePreview';
import { previewRevision } from '../preview/revisionEffect';
import { createEditor } from '../setup/createEditor';
import { livePreviewWidgets } from './livePreviewWidgets';

setVaultSettings(host.initOptions());

const never = () => {
  throw new Error('no note is drawn here');
};

/** A long note in a window of its own, scrolled so that the line stands in it. */
function openLong(doc: string, line: number, isWriting: boolean) {
  const scroller = document.body.appendChild(document.createElement('div'));
  scroller.style.cssText = 'height: 300px; overflow-y: auto';
  onTestFinished(() => scroller.remove());
  const options = { path: 'a.md', resolve: () => null, onNavigate: () => {} };
  const { view, destroy } = createEditor({
    doc,
    editable: true,
    parent: scroller,
    extensions: [
      livePreviewDecorations(options),
      livePreviewWidgets({ ...options, renderNote: never, mountEmbed: () => null }),
    ],
  });
  onTestFinished(destroy);
  const { from } = view.state.doc.line(line);
  if (isWriting) view.focus();
  if (isWriting) view.dispatch({ selection: { anchor: from } });
  scroller.scrollTop = view.lineBlockAt(from).top - (isWriting ? 100 : 0);
  const top = (position: number) => view.coordsAtPos(position)?.top ?? 0;
  return { view, scroller, from, top };
}

test.each([true, false])('text stays when others change what is above it, being written on: %s', (isWriting) => {
  const { view, from, top } = openLong('some text\n\n'.repeat(200), 201, isWriting);
  const before = top(from);
  const added = 'more text\n\n'.repeat(30);
  const change = (changes: ChangeSpec, place: number) => {
    view.dispatch({ changes });
    // What a changed file brings with it: links may lead elsewhere now.
    view.dispatch({ effects: previewRevision.of('vault') });
    expect(Math.abs(top(place) - before)).toBeLessThan(1);
  };
  change({ from: 0, insert: added }, from + added.length);
  change({ from: 0, to: 2 * added.length }, from - added.length);
});

test('the line that was pressed stays when a drawing above it comes back', () => {
  const chart = '```chart\ntype: bar\nx: a\ny: [b]\nsource:\n  values:\n    - { a: A, b: 3 }\n```';
  const { view, scroller, from, top } = openLong(
    `${'text\n\n'.repeat(30)}${chart}\n\n${'text\n\n'.repeat(30)}`,
    61,
    true,
  );
  view.dispatch({ selection: { anchor: from + 3 } });
  const place = from + chart.length + 2;
  scroller.scrollTop += top(place) - scroller.getBoundingClientRect().top - 150;
  const before = top(place);
  view.dispatch({ selection: { anchor: place }, userEvent: 'select.pointer' });
  expect(Math.abs(top(place) - before)).toBeLessThan(1);
});

test.each([
  ['the line that is written on', true, 7],
  ['what is read', false, 9],
])('%s stays where it is when something above it gets higher', async (_, isWriting, line) => {
  const { view, scroller, from: place } = openLong(`a\n\n![[gone.png]]\n\n${'text\n\n'.repeat(30)}`, line, isWriting);
  const box = () => view.dom.querySelector<HTMLElement>('.orvu-w-block') ?? scroller;
  const top = () => Math.round(view.coordsAtPos(place)?.top ?? 0);
  const before = top();
  const { scrollTop } = scroller;
  await new Promise((measured) => new ResizeObserver(measured).observe(box()));
  // Between two frames: CodeMirror may measure it first in the next one.
  await new Promise((next) => setTimeout(next));
  box().style.setProperty('padding-bottom', '100px');
  await expect.poll(() => scroller.scrollTop).toBeGreaterThan(scrollTop + 50);
  expect(top()).toBe(before);
});

test('whoever scrolls up a long note sees no line leap when those above it are drawn', async () => {
  const words = 'Many words that take several lines. ';
  const { view, scroller } = openLong(`One line.\n\n${words.repeat(20)}\n\n`.repeat(150), 501, false);
  const topOf = (element?: Element) => element?.getBoundingClientRect().top ?? 0;
  const isDrawn = async () => {
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
  };
  const steps: number[] = [];
  // The first heights of a text are measured once more with its font.
  const growth = async () => {
    const { contentHeight } = view;
    for (let times = 0; times < 4; times++) await isDrawn();
    return view.contentHeight - contentHeight;
  };
  await expect.poll(growth).toBe(0);
  for (let step = 0; step < 40; step++) {
    const line = [...view.contentDOM.querySelectorAll('.cm-line')].find((each) => topOf(each) > topOf(scroller));
    const before = topOf(line);
    scroller.scrollTop -= 60;
    await isDrawn();
    steps.push(Math.round(topOf(line) - before));
  }
  expect(new Set(steps)).toEqual(new Set([60]));
});

test('text that an iPhone shifts while it scrolls on by itself stays there afterwards', async () => {
  const { view, scroller } = openLong('text\n\n'.repeat(200), 201, false);
  const top = () => view.contentDOM.getBoundingClientRect().top;
  const [before, { scrollTop }] = [top(), scroller];
  const { inputState } = view as unknown as { readonly inputState: { offsetContentBy: (...shift: unknown[]) => void } };
  for (const pixels of [30, 20]) inputState.offsetContentBy(pixels, scroller);
  expect(top()).toBe(before - 50);
  await expect.poll(() => scroller.scrollTop).toBe(scrollTop + 50);
  expect(top()).toBe(before - 50);
});
