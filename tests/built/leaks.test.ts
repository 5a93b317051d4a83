import { afterAll, beforeAll, expect, test } from 'vitest';
import { type BuiltPage, openBuiltPage } from './builtPage';

const rounds = 50;

/** Runs in the page: keeps the timers that have neither ended nor been cleared in `openTimers`. */
function trackTimers(): void {
  const open = new Set<number>();
  const { setTimeout: once, setInterval: often, clearTimeout: clear } = window;
  const added = (id: number) => open.add(id) && id;
  const cleared = (id: number) => open.delete(id) && clear(id);
  Object.assign(window, {
    openTimers: open,
    setTimeout(run: (...args: unknown[]) => void, ms: number, ...args: unknown[]) {
      const id: number = Number(once(() => open.delete(id) && run(...args), ms));
      return added(id);
    },
    setInterval: (run: () => void, ms: number) => added(Number(often(run, ms))),
    clearTimeout: cleared,
    clearInterval: cleared,
  });
}

let built: BuiltPage;
beforeAll(async () => {
  built = await openBuiltPage(trackTimers);
});
afterAll(() => built?.close());

async function mountAll(use = async () => {}): Promise<void> {
  for (const [screen] of built.screens) {
    if (!screen) continue;
    await built.show(screen);
    await use();
  }
}

/** Focuses the editor of a screen and opens a popover of a base: what was used last must not be held either. */
async function useScreen(): Promise<void> {
  await built.frame.evaluate(() => {
    document.querySelector<HTMLElement>('#surface .cm-content[contenteditable="true"]')?.focus();
    document.querySelector<HTMLElement>('.orvu-base-bar [title^="Sort"]')?.click();
  });
}

/** What is alive once the garbage is collected: also elements that have left the document. */
async function alive() {
  const session = await built.page.context().newCDPSession(built.page);
  await session.send('HeapProfiler.collectGarbage');
  const { nodes, jsEventListeners: listeners } = await session.send('Memory.getDOMCounters');
  await session.detach();
  const timers = await built.frame.evaluate(() => Number(Reflect.get(window, 'openTimers').size));
  return { nodes, listeners, timers };
}

test('the first text of the page is held by nothing once its screen is left', async () => {
  await built.frame.evaluate(() => {
    const text = document.querySelector('.cm-content');
    if (text) Object.assign(window, { firstText: new WeakRef(text) });
  });
  await mountAll();
  const isHeld = async () => {
    await alive();
    return built.frame.evaluate(() => Reflect.get(window, 'firstText').deref() !== undefined);
  };
  await expect.poll(isHeld, { timeout: 20_000 }).toBe(false);
});

test('mounting all surfaces again and again leaves nothing behind', async () => {
  await mountAll();
  const first = await alive();
  for (let round = 1; round < rounds; round++) await mountAll(useScreen);
  // Another round each time: what one round held by chance is let go by the next, and what is always held stays.
  const growth = async () => {
    await mountAll(useScreen);
    return Object.entries(await alive()).filter(([name, count]) => count > Reflect.get(first, name));
  };
  await expect.poll(growth, { timeout: 60_000, message: JSON.stringify(first) }).toEqual([]);
});
