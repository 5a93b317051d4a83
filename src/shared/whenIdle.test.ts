import { afterEach, expect, test, vi } from 'vitest';
import { whenIdle } from './whenIdle';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['with requestIdleCallback', []],
  ['without it', ['requestIdleCallback', 'cancelIdleCallback']],
])('work runs later unless it is cancelled, %s', async (_, missing) => {
  for (const name of missing) vi.stubGlobal(name, undefined);
  const ran: string[] = [];
  const cancel = whenIdle(() => ran.push('cancelled'));
  whenIdle(() => ran.push('kept'));
  cancel();
  expect(ran).toEqual([]);
  const deadline = await new Promise<IdleDeadline>((resolve) => whenIdle(resolve));
  expect(ran).toEqual(['kept']);
  await expect.poll(() => deadline.timeRemaining()).toBe(0);
});
