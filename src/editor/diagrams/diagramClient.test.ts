/*
 * Checks that `renderDiagram` sends one request at a time and that a failed or unanswered one
 * doesn't block those behind it. The fake frame records the requests, and the test dispatches the
 * answers itself.
 */
import { expect, test, vi } from 'vitest';
import { loadDiagramFrame, renderDiagram } from './diagramClient';

/** Stands in for the diagram page: it keeps what it is asked, and says what the test has it say. */
async function openFrame() {
  // With a setter that does nothing no page is fetched, and the frame loads blank.
  Object.defineProperty(HTMLIFrameElement.prototype, 'src', { set() {} });
  const loaded = loadDiagramFrame();
  const { contentWindow } = await loaded;
  const asked: { readonly id: number; readonly source: string }[] = [];
  contentWindow?.addEventListener('message', ({ data }) => asked.push(data));
  const answer = (id: number, more: object, source: MessageEventSource | null = contentWindow) =>
    window.dispatchEvent(new MessageEvent('message', { source, data: { orvu: 'diagram-result', id, ...more } }));
  return { asked, answer };
}

test('diagrams are drawn one after the other, also when one fails or is never answered', async () => {
  const { asked, answer } = await openFrame();
  const svgs = { light: '<svg/>', dark: '<svg/>', width: 1, height: 2 };
  // Faked before the first request, so that its timeout can be run out without waiting.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const [silent, wrong, right] = ['a', 'b', 'c'].map(renderDiagram);

  await vi.waitFor(() => expect(asked).toEqual([{ orvu: 'diagram-request', id: 1, source: 'a' }]));
  // Neither may settle the first request: one comes from another window, the other carries the
  // wrong id.
  answer(1, { ok: true, ...svgs }, window);
  answer(2, { ok: true, ...svgs });
  vi.advanceTimersByTime(29999);
  vi.advanceTimersByTime(1);
  await expect(silent).rejects.toThrow('diagram renderer: no answer after 30000 ms');

  await vi.waitFor(() => expect(asked[1]).toMatchObject({ id: 2, source: 'b' }));
  answer(2, { ok: false, message: 'line 1 is wrong' });
  await expect(wrong).rejects.toThrow('line 1 is wrong');

  await vi.waitFor(() => expect(asked[2]).toMatchObject({ id: 3, source: 'c' }));
  answer(3, { ok: true, ...svgs });
  expect(await right).toEqual(svgs);
});
