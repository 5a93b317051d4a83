import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { whenIdle } from './whenIdle';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['with requestIdleCallback', []],
  ['without it', ['requestIdleCallback', 'cancelIdleCallback']],
])('work runs later unless it is cancelled, %s', async (_, missing) => {
  for (const name of missing) vi.stubGlobal(name, undefined);
  const ran: string[] = [];
  // A busy browser may never be idle.
  const limit = { timeout: 1000 };
  const cancel = whenIdle(() => ran.push('cancelled'), limit);
  whenIdle(() => ran.push('kept'), limit);
  cancel();
  expect(ran).toEqual([]);
  const deadline = await new Promise<IdleDeadline>((resolve) => whenIdle(resolve, limit));
  expect(ran).toEqual(['kept']);
  await expect.poll(() => deadline.timeRemaining()).toBe(0);
});

test('a press that changes the page once holds it up no longer', async () => {
  const button = document.createElement('button');
  document.body.append(button);
  button.textContent = 'Press';
  button.onclick = () => (button.textContent = 'Pressed');
  await userEvent.click(button);
  // Until the last frame is drawn.
  await new Promise((resolve) => setTimeout(resolve, 300));
  await new Promise((resolve) => whenIdle(resolve));
});
