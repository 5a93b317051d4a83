import { afterEach, expect, test, vi } from 'vitest';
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
