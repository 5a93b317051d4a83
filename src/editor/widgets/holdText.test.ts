/*
 * Checks in a real page that text keeps its place on the screen when a drawing above it grows. One
 * case has the focus and the caret in the held line, the other only scrolls that line to the top.
 * Both then make the box above 100 pixels higher and expect the scroller to make up for it.
 */
import '../../design/tokens.css';
import '../../design/sheets/content.css';
import { expect, onTestFinished, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { livePreviewDecorations } from '../preview/livePreview';
import { createEditor } from '../setup/createEditor';
import { livePreviewWidgets } from './livePreviewWidgets';

setVaultSettings(host.initOptions());

const never = () => {
  throw new Error('no note is drawn here');
};

test.each([
  ['the line that is written on', true, 7],
  ['what is read', false, 9],
])('%s stays where it is when something above it gets higher', async (_, isWriting, line) => {
  const scroller = document.body.appendChild(document.createElement('div'));
  scroller.style.cssText = 'height: 300px; overflow-y: auto';
  onTestFinished(() => scroller.remove());
  const options = { path: 'a.md', resolve: () => null, onNavigate: () => {} };
  const { view, destroy } = createEditor({
    doc: `a\n\n![[gone.png]]\n\n${'text\n\n'.repeat(30)}`,
    editable: true,
    parent: scroller,
    extensions: [
      livePreviewDecorations(options),
      livePreviewWidgets({ ...options, renderNote: never, mountEmbed: () => null }),
    ],
  });
  onTestFinished(destroy);
  const place = view.state.doc.line(line).from;
  if (isWriting) view.focus();
  else scroller.scrollTop = view.lineBlockAt(place).top;
  if (isWriting) view.dispatch({ selection: { anchor: place } });
  const box = () => view.dom.querySelector<HTMLElement>('.orvu-w-block') ?? scroller;
  const top = () => Math.round(view.coordsAtPos(place)?.top ?? 0);
  const before = top();
  const { scrollTop } = scroller;
  // An observer reports once when it starts. Waiting for that lets the old height be measured
  // first, so that the padding counts as growth.
  await new Promise((measured) => new ResizeObserver(measured).observe(box()));
  box().style.setProperty('padding-bottom', '100px');
  await expect.poll(() => scroller.scrollTop).toBeGreaterThan(scrollTop + 50);
  expect(top()).toBe(before);
});
